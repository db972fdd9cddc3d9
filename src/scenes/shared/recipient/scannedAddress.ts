/**
 * A QR code's text without its chain's scheme, as in "bitcoin:". A payment request is no address: the tag that some
 * receivers need would be lost.
 */
export const scannedAddress = (code: string) => code.trim().replace(/^[a-z\d]+:/i, '');
