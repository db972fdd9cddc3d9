/*
 * Checks which links the wallet opens itself, which ones it hands to other apps, and which ones it
 * can create.
 */
import { expect, test } from 'vitest';
import { assertOutsideLink, buildLink, ownLink } from './linkRules';

test.each([
  ['pelora://referral?code=A1', 'https://pelora.example/referral?code=A1'],
  ['pelora:///swap?base=1', 'https://pelora.example/swap?base=1'],
  ['https://pelora.example/qrcode?data=a/b', 'https://pelora.example/qrcode?data=a/b'],
  ['https://app.pelora.example:8443/swap?base=1', 'https://app.pelora.example:8443/swap?base=1'],
  ['https://notpelora.example/qrcode', null],
  ['https://pelora.example:80@evil.test/qrcode', null],
  ['https://pelora.example.evil.test/qrcode', null],
  ['https://pelora.example@evil.test/qrcode', null],
  ['https://evil.test\\.pelora.example/qrcode', null],
  ['https://evil.test#.pelora.example', null],
  ['http://pelora.example/qrcode', null],
  [null, null],
])('the link %s leads into the wallet as %s', (url, link) => expect(ownLink(url)).toBe(link));

test.each([
  ['https://pelora.example', true],
  ['itms-apps://itunes.apple.com/app/id1', true],
  ['javascript:alert(1)', false],
  ['file:///etc/passwd', false],
  ['intent://scan/#Intent;end', false],
])('%s may be opened outside the wallet: %s', (url, allowed) => {
  // `toThrow` compares only a part of the message, because the full text also names the scheme.
  if (allowed) expect(() => assertOutsideLink(url)).not.toThrow();
  else expect(() => assertOutsideLink(url)).toThrow('not opened');
});

test("links are created only for pages on the wallet's own domain", async () => {
  // The slash at the end is removed before the domain is checked.
  expect(await buildLink('https://pelora.example/referral/')).toBe('https://pelora.example/referral');
  // The error quotes the URL as it was passed, including that slash.
  await expect(buildLink('https://evil.test/')).rejects.toThrow('dynamic link with URL https://evil.test/');
});
