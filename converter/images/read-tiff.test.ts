import { expect, it } from 'vitest'
import { readTiff } from './read-tiff.ts'
import { colorsAt } from './testing/color-at.ts'
import { imageUrl } from './testing/image-url.ts'
import { makeTiff } from './testing/make-tiff.ts'

/** CMYK, stored as it is */
const inks = { 256: 1, 257: 1, 259: 1, 262: 5, 277: 4 }

it.each([
  [8, [0, 255, 255, 0]],
  [16, [0x34, 0, 0x12, 0xff, 0x34, 0xff, 0, 0]],
])('shows inks of %d bits', async (depth, pixels) => {
  const url = await imageUrl(makeTiff({ ...inks, 258: depth }, Uint8Array.from(pixels)), 'a.tiff')
  expect(await colorsAt(url!, [[0.5, 0.5]])).toEqual(['255 0 0'])
})

it.each([
  ['larger than the memory', 40_000, 40_000],
  ['of no size', 0, 0],
  ['that the file lacks', 1, 1],
])('reads no tiles %s', async (_, width, height) => {
  const page = { 256: 9, 257: 9, 258: 8, 259: 1, 262: 1, 277: 1 }
  const tiles = { 322: width, 323: height, 324: 8, 325: 1 }
  expect(await readTiff(makeTiff({ ...page, ...tiles }, new Uint8Array(1)))).toBeUndefined()
})
