/*
 * Checks that advances added up pair by pair come to the width that a canvas gives for the whole
 * text.
 */
import { expect, it } from 'vitest'
import { createCanvasRenderingContext2D } from '#office/model/dom/canvas.ts'
import { NumberRuler } from './number-ruler.ts'

it.each(['sans-serif', 'serif', 'bold 20px Arial'])(
  'measures numbers in %s as a canvas does',
  font => {
    const context = createCanvasRenderingContext2D()!
    context.font = font.includes('px') ? font : `17px ${font}`
    const ruler = new NumberRuler(context)
    // Many fonts bring two ones together.
    for (const text of ['7', '11:11:17', '-1,111.71', '(45.5 %)', '11/27/2011']) {
      expect(ruler.measure(text)).toBeCloseTo(context.measureText(text).width, 2)
    }
    // Letters aren't among the signs it knows, so it declines the whole text instead of measuring
    // the digits.
    expect(ruler.measure('11 km')).toBeUndefined()
  },
)
