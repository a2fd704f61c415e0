import { expect, it } from 'vitest'
import { colorsAt } from '../testing/color-at.ts'
import { imageUrl } from '../testing/image-url.ts'
import { makePict } from '../testing/make-metafile.ts'

const red = [0x1a, 0xffff, 0, 0]

/** Green above blue, each 16 pixels wide: rows are a color of the list over and over. */
const bitmap = [
  ...[0x98, 0x8010, 0, 0, 2, 16],
  ...[0, 0, 0, 0, 72, 0, 72, 0, 0, 8, 1, 8, 0, 0, 0, 0, 0, 0],
  ...[0, 0, 0x8000, 1, 0, 0, 0xffff, 0, 0, 0, 0, 0xffff],
  ...[0, 0, 2, 16],
  ...[0, 50, 100, 100],
  ...[0, 0x02f1, 0x0002, 0xf101],
]

const plainPattern = [0x13, 2, ...Array(4).fill(0xffff), 0xffff, 0, 0]
/** Of two rows, whose 16 pixels have two colors. */
const drawnPattern = [
  ...[0x14, 1, ...Array(4).fill(0xffff), 0x8002, 0, 0, 2, 16],
  ...[0, 0, 0, 0, 72, 0, 72, 0, 0, 1, 1, 1, 0, 0, 0, 0, 0, 0],
  ...[0, 0, 0x8000, 1, 0, 0, 0xffff, 0, 0, 0, 0, 0xffff],
  ...[0x3131, 0x3131],
]

it('shows the areas and bitmaps of a drawing of older Macs', async () => {
  const drawing = makePict([
    red,
    plainPattern,
    drawnPattern,
    [0x31, 0, 0, 50, 50],
    [0x39],
    bitmap,
    [0x1234, ...Array(18).fill(7)],
  ])
  for (const file of [drawing, Uint8Array.of(...new Array(512).fill(0), ...drawing)]) {
    const url = await imageUrl(file, 'media/image1.pict')
    expect(
      await colorsAt(url!, [
        [0.25, 0.25],
        [0.25, 0.75],
        [0.75, 0.2],
        [0.75, 0.8],
      ]),
    ).toEqual(['255 0 0', 'none', '0 255 0', '0 0 255'])
  }
})

it('shows what stands before the damage', async () => {
  const whole = makePict([red, [0x31, 0, 0, 100, 100], bitmap])
  const url = await imageUrl(whole.subarray(0, whole.length - 20), 'media/image1.pict')
  expect(await colorsAt(url!, [[0.25, 0.25]])).toEqual(['255 0 0'])
})

it('spends no time on patterns whose rows have no bytes', async () => {
  const rows = [0x8000, 0x8000, 0, 0x7fff, 16]
  const pattern = [...drawnPattern.slice(0, 6), ...rows, ...drawnPattern.slice(11, -2)]
  const shown = [red, [0x31, 0, 0, 100, 100]]
  const drawing = makePict([...new Array(150_000).fill(pattern), ...shown])
  const url = await imageUrl(drawing, 'media/image1.pict')
  expect(await colorsAt(url!, [[0.5, 0.5]])).toEqual(['255 0 0'])
})
