/*
 * Checks the order of preference in `choosePicture`, one row per case: the result is either a
 * final `picture` or several `icons` that the caller must still measure.
 */
import { expect, test } from 'vitest';
import { choosePicture } from './sitePicture';

const png = 'https://a.io/a.png';
const svg = 'https://a.io/a.svg';
const icon = 'https://a.io/1.ico';
const other = 'https://a.io/2.ico';

// The number 7 plays an image bundled with the app, which React Native represents by a number.
test.for([
  ['a photo is preferred to icons', [png], [icon, other], { picture: png }],
  ['a single icon is preferred to an SVG image', [svg], [icon], { picture: icon }],
  ['several icons are preferred to an SVG image', [svg], [icon, other], { icons: [icon, other] }],
  ['an SVG image is used if there are no icons', [svg], [], { picture: svg }],
  ['an image from the app is preferred to icons', [7], [icon, other], { picture: 7 }],
  ['a site without images has no picture', [], [], { picture: null }],
] as const)('the picture of a site: %s', ([_, images, icons, choice]) => {
  expect(choosePicture(images, icons)).toEqual(choice);
});
