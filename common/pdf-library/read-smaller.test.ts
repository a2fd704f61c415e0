/*
 * Shrinks tiny pictures with `readSmaller` and compares the bytes, which are means rounded to
 * whole numbers.
 */
import { expect, it } from 'vitest'
import type { PictureTools } from './packed-picture.ts'
import { readSmaller } from './read-smaller.ts'

class Bytes {
  constructor(private readonly bytes: Uint8Array) {}
  reset(): void {}
  getImageData = (length: number) => Promise.resolve(this.bytes.subarray(0, length))
}
/**
 * No picture here is an instance of this, so `unpackPicture` skips inflating and takes the bytes
 * from `getImageData`.
 */
class Other {}
const tools = { Stream: Bytes, FlateStream: Other, PredictorStream: Other } as never as PictureTools

const colors = Uint8Array.of(0, 0, 0, 200, 100, 50)

// Each 4 × 2 picture becomes 2 × 1, so four points make one: bits 1, 1, 1, 0 give 3 × 255 / 4, or
// 191. Three bytes don't fill a row, so nothing comes out.
it.each<[name: string, bpc: number, numComps: number, bytes: number[], expected: number[]]>([
  ['bits', 1, 1, [0b1100_0000, 0b1000_0000], [191, 0]],
  ['half bytes', 4, 1, [0xff, 0x00, 0x00, 0x00], [128, 0]],
  ['bytes', 8, 1, [10, 20, 0, 4, 30, 40, 0, 4], [25, 2]],
  ['two bytes', 16, 1, [10, 9, 20, 9, 0, 9, 4, 9, 30, 9, 40, 9, 0, 9, 4, 9], [25, 2]],
  ['colours', 8, 2, [0, 8, 0, 8, 4, 2, 4, 2, 2, 8, 2, 8, 4, 4, 4, 4], [1, 8, 4, 3]],
  ['a picture that ends too early', 8, 1, [10, 20, 0], []],
])('takes the mean of %s', async (_, bpc, numComps, bytes, expected) => {
  const image = new Bytes(Uint8Array.from(bytes)) as never
  const picture = { image, width: 4, height: 2, bpc, numComps }
  expect([...(await readSmaller(picture, { width: 2, height: 1 }, tools))]).toEqual(expected)
})

it('mixes the colours of a palette, not their numbers', async () => {
  // The points are colours 1 and 0, so red is (200 + 0) / 2 = 100.
  const image = new Bytes(Uint8Array.of(0b1000_0000)) as never
  const picture = { image, width: 2, height: 1, bpc: 1, numComps: 1 }
  const smaller = await readSmaller(picture, { width: 1, height: 1 }, tools, colors)
  expect([...smaller]).toEqual([100, 50, 25])
})
