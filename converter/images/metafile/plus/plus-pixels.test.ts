/*
 * Checks how multiplied colours are restored.
 */
import { expect, it } from 'vitest'
import { readPixels } from './plus-pixels.ts'
import { PlusReader } from './plus-reader.ts'

// The factor is 255 / 192: green 96 becomes 127.5, stored as 127; red stops at 255.
it('keeps a colour bright of which there is more than its opacity allows', () => {
  const layout = { width: 1, height: 1, rowLength: 4, format: 0xe200b }
  const glow = Uint8Array.of(0, 96, 255, 192)
  expect([...readPixels(new PlusReader(glow), layout)]).toEqual([255, 127, 0, 192])
})
