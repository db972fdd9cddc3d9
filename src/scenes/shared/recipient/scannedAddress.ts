/** The address in a QR code, which may carry its chain's scheme and an amount: "bitcoin:1Bv...?amount=0.1". */
export const scannedAddress = (code: string) =>
  code
    .trim()
    .replace(/^[a-z\d]+:/i, '')
    .replace(/\?.*$/s, '');
