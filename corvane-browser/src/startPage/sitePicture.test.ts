import { expect, test } from 'vitest';
import { choosePicture } from './sitePicture';

const [png, svg, icon, other] = [
  'https://a.io/a.png',
  'https://a.io/a.svg',
  'https://a.io/1.ico',
  'https://a.io/2.ico',
];

test.for([
  ['a picture comes before icons', [png], [icon, other], { picture: png }],
  ['a drawing behind the only icon', [svg], [icon], { picture: icon }],
  ['a drawing behind the widest of several', [svg], [icon, other], { icons: [icon, other] }],
  ['a drawing without icons', [svg], [], { picture: svg }],
  ['a picture of the app', [7], [icon, other], { picture: 7 }],
  ['nothing', [], [], { picture: null }],
] as const)('the picture of a site: %s', ([_, images, icons, choice]) => {
  expect(choosePicture(images, icons)).toEqual(choice);
});
