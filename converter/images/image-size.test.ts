/*
 * Checks the size in px that `imageSize` reads from small pictures built in memory, one or two for
 * each format.
 */
import { expect, it } from 'vitest'
import { bmpOfPixels } from './bmp.ts'
import { imageSize } from './image-size.ts'
import { makeEmf, makeWmf } from './testing/make-metafile.ts'

function bitmap(dotsPerMeter: number): Uint8Array {
  const bytes = bmpOfPixels(300, 150, new Uint8Array(300 * 150 * 4))
  // 11,811 dots per metre are about 300 per inch, so 300 points become 96 px; 0 is no usable
  // resolution and leaves the points as they are.
  new DataView(bytes.buffer).setUint32(38, dotsPerMeter, true)
  return bytes
}

/**
 * The third byte is the spare one. The height comes before the width: 0, 150 and then 1, 44, which
 * is 256 + 44 = 300.
 */
const photo = Uint8Array.of(
  ...[0xff, 0xd8, 0xff],
  ...[0xff, 0xc0, 0, 11, 8, 0, 150, 1, 44, 1, 1, 0x11, 0],
)

/**
 * `stroke-width` stands first so that a search for `width` mustn't stop at it.
 */
const drawing = (size: string) =>
  new TextEncoder().encode(`<svg xmlns="http://www.w3.org/2000/svg" stroke-width="2" ${size}/>`)

it.each([
  ['an old metafile', makeWmf([]), [100, 100]],
  ['an enhanced metafile, by its frame of 1 cm', makeEmf([]), [37.8, 37.8]],
  ['a bitmap for paper', bitmap(11_811), [96, 48]],
  ['a bitmap for the screen', bitmap(0), [300, 150]],
  ['a photo with a spare byte before its frame', photo, [300, 150]],
  ['a drawing', drawing('width="30pt" height="1in" viewBox="0 0 7 8"'), [40, 96]],
  ['a drawing without a size', drawing('width="100%" viewBox="0 0 70 80"'), [70, 80]],
])('knows how large %s is meant to be', (_, bytes, expected) => {
  const { width, height } = imageSize(bytes)!
  expect([width, height].map(side => Math.round(side * 10) / 10)).toEqual(expected)
})
