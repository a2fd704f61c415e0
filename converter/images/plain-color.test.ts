/*
 * Paints small PNGs on a canvas and passes their bytes to `plainColor`, which may name a colour
 * only if all pixels share it.
 */
import { expect, it } from 'vitest'
import { plainColor } from './plain-color.ts'

async function pngOf(width: number, ...colors: readonly string[]): Promise<Uint8Array> {
  const canvas = new OffscreenCanvas(width, 4)
  const pen = canvas.getContext('2d')!
  for (const [index, color] of colors.entries()) {
    pen.fillStyle = color
    // A second colour starts one pixel further in, so the first stays visible along the top and
    // left.
    pen.fillRect(index, index, width, 4)
  }
  return new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())
}

it('knows the colour of a tiny picture that has only one', async () => {
  expect(plainColor(await pngOf(4, '#e9e7e0'))).toBe('e9e7e0')
  expect(plainColor(await pngOf(4, '#e9e7e0', '#e9e7e1'))).toBeUndefined()
  expect(plainColor(await pngOf(100, '#e9e7e0'))).toBeUndefined()
  expect(plainColor((await pngOf(4, '#e9e7e0')).subarray(0, 50))).toBeUndefined()
})
