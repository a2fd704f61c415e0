import { expect, it } from 'vitest'
import { bmpOfPixels } from './bmp.ts'
import { uncut } from './cut.ts'
import { PictureParts } from './picture-parts.ts'

it('draws a part that is asked for just after the last one was drawn', async () => {
  const image = { bytes: bmpOfPixels(1, 1, new Uint8Array(4)), type: 'image/bmp' }
  for (let steps = 0; steps < 10; steps++) {
    const parts = new PictureParts()
    const ask = () => parts.partOf('image1', { cut: uncut }, async () => image)
    await ask()
    for (let step = 0; step < steps; step++) await undefined
    expect(await ask()).toBeDefined()
  }
})
