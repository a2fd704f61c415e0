/*
 * Has `fitFont` make a font under a name that the device lacks, then measures text in three of its
 * cuts on a canvas.
 */
import { expect, it } from 'vitest'
import { fitFont } from './fitted-fonts.ts'
import { hasFont } from './has-font.ts'
import { measuringContext } from './measuring-context.ts'

it('has another font stand in for a missing one, as wide in each cut', async () => {
  const sources = ['Nowhere', 'Arial', 'Liberation Sans', 'DejaVu Sans']
  // The third cut, plain italics, has no font to load. It must not keep the others from being
  // fitted, and isn't measured below.
  await fitFont({
    name: 'Missing',
    standIns: [sources, sources, ['Nowhere'], sources],
    widths: [400, 500, 450, 450],
  })
  const context = measuringContext()!
  const letters = 'the quick brown fox jumps over the lazy dog, The Quick Brown Fox 0123456789'
  const widths = ['', 'bold ', 'italic bold '].map(cut => {
    // At 100px, a letter of 40px gives 400, the unit of `widths`.
    context.font = `${cut}100px Missing`
    // To the percent: a browser without windows rounds the width of each letter.
    return 10 * Math.round(context.measureText(letters).width / letters.length)
  })
  expect([hasFont('Missing'), hasFont('Missing Too')]).toEqual([true, false])
  expect(widths).toEqual([400, 500, 450])
})
