/*
 * Runs two fittings of the same picture side by side and checks how many bitmaps are open whenever
 * one more is begun. The replaced `createImageBitmap` hands out real bitmaps of one point, so only
 * the sizes in the header decide who waits.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import type { BrowserImage } from './browser-image.ts'
import { fitPicture } from './fit-picture.ts'

/** As much of a picture as tells its size. */
function headOf(width: number, height: number): BrowserImage {
  const bytes = new Uint8Array(24)
  bytes.set([0x89, 0x50, 0x4e, 0x47])
  const view = new DataView(bytes.buffer)
  view.setUint32(16, width)
  view.setUint32(20, height)
  return { bytes, type: 'image/png' }
}

it.each([
  ['several large pictures', 6400, [1, 2]],
  ['one very large picture', 16_000, [1, 1]],
])('unpacks %s at a time', async (_name, width, expected) => {
  // Taken before the spy is set, or the replacement would call itself.
  const { createImageBitmap } = globalThis
  const unpacked: ImageBitmap[] = []
  const counts: number[] = []
  let begun = 0
  vi.spyOn(globalThis, 'createImageBitmap').mockImplementation(async () => {
    begun++
    // One that was closed has no size any more.
    counts.push(begun - unpacked.filter(({ width }) => width === 0).length)
    unpacked.push(await createImageBitmap(new ImageData(1, 1)))
    return unpacked.at(-1)!
  })
  onTestFinished(() => void vi.restoreAllMocks())
  const picture = headOf(width, 4000)
  // Twice 6400 × 4000 is 51.2 million points, within the 110 million allowed; twice 16,000 × 4000
  // is 128 million, so the second waits.
  await Promise.all([fitPicture(picture), fitPicture(picture)])
  expect(counts).toEqual(expected)
})
