/**
 * Removes a prefix such as "bitcoin:" from the text of a QR code. Keeps the parameters of a payment request, so that
 * the result is refused as an invalid address. Without the parameters, the address would be accepted, but a destination
 * tag that the recipient needs would be lost unnoticed.
 */
export const scannedAddress = (code: string) => code.trim().replace(/^[a-z\d]+:/i, '');
