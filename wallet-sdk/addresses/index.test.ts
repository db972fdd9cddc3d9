/*
 * Compares addresses with fixed, known values. The first test runs from recovery words through the
 * seed, the derivation path and the private key to an address, so a change in any of these steps
 * makes it fail. The second offers each text to every coin in COIN, which reveals an address that
 * a wrong coin accepts as well as one that its own coin refuses. The others check the standard
 * spelling of addresses and the capitals of EIP-55.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { expect, test } from 'vitest';
import { COIN, type Ticker } from '../coins.ts';
import { derivePrivateKey } from '../keystore/derivation.ts';
import { wordsToSeed } from '../keystore/words.ts';
import { toChecksumAddress } from './accounts.ts';
import { derivationPath, encodeAddress, isAddress, normalAddress } from './index.ts';

// The vault number replaces the "#" in a coin's path, so vaults 0 and 1 of TRX and BTC must give
// different addresses. ETH and BSC share one encoder, so their equal addresses also show that both
// derive the same key.
test.each<[Ticker, number, string]>([
  ['TRX', 0, 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE'],
  ['TRX', 1, 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2'],
  ['BTC', 0, 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu'],
  ['BTC', 1, 'bc1qnjg0jd8228aq7egyzacy8cys3knf9xvrerkf9g'],
  ['LTC', 0, 'ltc1qjmxnz78nmc8nq77wuxh25n2es7rzm5c2rkk4wh'],
  ['DGB', 0, 'dgb1q9gmf0pv8jdymcly6lz6fl7lf6mhslsd72e2jq8'],
  ['DOGE', 0, 'DBus3bamQjgJULBJtYXpEzDWQRwF5iwxgC'],
  ['DASH', 0, 'XoJA8qE3N2Y3jMLEtZ3vcN42qseZ8LvFf5'],
  ['BCH', 0, 'qqyx49mu0kkn9ftfj6hje6g2wfer34yfnq5tahq3q6'],
  ['ETH', 0, '0x9858EfFD232B4033E47d90003D41EC34EcaEda94'],
  ['BSC', 0, '0x9858EfFD232B4033E47d90003D41EC34EcaEda94'],
  ['BNB', 0, 'bnb1rxhz5vdv4fvdjye8gxqvfv0yvg20jtlwf4f38d'],
  ['XRP', 0, 'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3'],
])('derives the %s address of vault %i', async (ticker, vault, address) => {
  const coin = COIN[ticker];
  const seed = await wordsToSeed(`${'abandon '.repeat(11)}about`, '');
  const key = derivePrivateKey(seed, derivationPath(coin, vault));
  // The public key is in compressed form here, 33 bytes. The encoders for TRX, ETH and BSC have to
  // expand it before they hash it, while the others hash it as it is.
  expect(encodeAddress(coin, secp256k1.getPublicKey(key))).toBe(address);
});

/** Addresses, each with all coins for which it is valid. */
const FORMS: [string, ...Ticker[]][] = [
  ['1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2', 'BTC'],
  ['3J98t1WpEZ73CNmQviecrnyiWrnqRhWNLy', 'BTC'],
  ['BC1QW508D6QEJXTDG4Y5R3ZARVARY0C5XW7KV8F3T4', 'BTC'],
  ['bc1qrp33g0q5c5txsp9arysrx4k6zdkfs4nce4xj0gdcccefvpysxf3qccfmv3', 'BTC'],
  ['bc1p0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7vqzk5jj0', 'BTC'],
  ['LM2WMpR1Rp6j3Sa59cMXMs1SPzj9eXpGc1', 'LTC'],
  ['MGxNPPB7eBoWPUaprtX9v9CXJZoD2465zN', 'LTC'],
  ['9s5Rp1SXzoFHhsQgwUBu8EUwov6jGmfHUA', 'DOGE'],
  ['SMwABTfM7CFDEe8Ewfqy1NeCcbfQSfwcRe', 'DGB'],
  ['7T3ouMeojiU2oGaAnxBzDUrE2tZ4vYT81E', 'DASH'],
  // Addresses of this type begin with the same byte for both coins.
  ['D5nFgspqgExJFLXP8prT1EfEqxAGsqmeNU', 'DOGE', 'DGB'],
  ['bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a', 'BCH'],
  ['BITCOINCASH:PPM2QSZNHKS23Z7629MMS6S4CWEF74VCWVN0H829PQ', 'BCH'],
  ['0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed', 'ETH', 'BSC'],
  ['0x5aaeb6053f3e94c9b9a09f33669435e7ef1beaed', 'ETH', 'BSC'],
  ['XVLhHMPHU98es4dbozjVtdWzVrDjtV18pX8yuPT7y4xaEHi', 'XRP'],
  ['X7AcgcsBL6XDcUb289X4mJ8djcdyKaB5hJDWMArnXr61cqZ', 'XRP'],
  // Invalid addresses: some have a changed character, the others belong to test networks.
  ['1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN3'],
  ['bc1p0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7vqzk5jj1'],
  ['qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6b'],
  ['0x5aAeb6053F3E94C9b9A09f33669435E7Ef1Beaed'],
  ['TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsF'],
  ['rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v4'],
  ['mipcBbFg9gMiCh81Kj8tqqdgoZub1ZJRfn'],
  ['tb1qw508d6qejxtdg4y5r3zarvary0c5xw7kxpjzsx'],
  ['bchtest:qpm2qsznhks23z7629mms6s4cwef74vcwvqcw003ap'],
  ['tbnb1grpf0955h0ykzq3ar5nmum7y6gdfl6lxfn46h2'],
  ['T719a5UwUCnEs54UsxG9CJYYDhwmFCqkr7wxCcNcfZ6p5GZ'],
  // The wallet refuses this address, because anybody could spend coins sent to it.
  ['bc1pfeessrawgf'],
  [''],
];

// The first item of a row is the address and the rest are its coins. A row without coins leaves an
// empty list, so no coin may accept that text.
test.each(FORMS)('finds the coins for which the address "%s" is valid', (address, ...tickers) => {
  // The result has the order of the keys in COIN, and toEqual compares order too. A row with
  // several coins must therefore name them in that order, such as DOGE before DGB.
  const takers = (Object.keys(COIN) as Ticker[]).filter((ticker) => isAddress(COIN[ticker], address));
  expect(takers).toEqual(tickers);
});

test('returns the same form of an address, however it was typed', () => {
  expect(normalAddress(COIN.BTC, 'BC1QW508D6QEJXTDG4Y5R3ZARVARY0C5XW7KV8F3T4')).toBe(
    'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4',
  );
  // The prefix is removed whatever its case, and only then is the rest tested for being entirely
  // upper case.
  expect(normalAddress(COIN.BCH, 'BITCOINCASH:PPM2QSZNHKS23Z7629MMS6S4CWEF74VCWVN0H829PQ')).toBe(
    'ppm2qsznhks23z7629mms6s4cwef74vcwvn0h829pq',
  );
  // Digits entirely in upper case pass without a checksum, and the result gets the mixed case
  // instead of lower case.
  expect(normalAddress(COIN.ETH, '0xFB6916095CA1DF60BB79CE92CE3EA74C37C5D359')).toBe(
    '0xfB6916095ca1df60bB79Ce92cE3Ea74c37c5d359',
  );
});

test.each([
  '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed',
  '0xfB6916095ca1df60bB79Ce92cE3Ea74c37c5d359',
  '0xdbF03B407c01E7cD3CBea99509d93f8DDDC8C6FB',
  '0xD1220A0cf47c7B9Be7A2E6BA89F429762e7b9aDb',
  '0x52908400098527886E0F7030069857D2E4169EE7',
  '0xde709f2102306220921060314715629080e2fb77',
])('gives %s the capitals of EIP-55', (address) => {
  // Lower case removes the checksum from the input, so the capitals must be calculated anew. The
  // last two addresses have letters of one case only, which a correct result can also have.
  expect(toChecksumAddress(address.toLowerCase())).toBe(address);
});
