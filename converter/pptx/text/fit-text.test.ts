/*
 * Converts one box of text at a time and checks how far its letters or lines shrink to fit.
 * `sizeOf` reads the font size that the first text node ends up with, and the last test compares
 * line heights in a low and a high box.
 */
import { expect, it } from 'vitest'
import { convertDeck, nodesOfType, place, shape } from '../testing/convert-deck.ts'

/** A little longer than the box is wide. */
const sentence = 'The people of the town had not seen it'

/** The size (pt) of a text of 18 pt in a box that is as high as one line. */
function sizeOf(font: string, text: string, settings = '<a:spAutoFit/>', below = ''): unknown {
  const run = `<a:p><a:r><a:rPr sz="1800"><a:latin typeface="${font}"/></a:rPr><a:t>${text}</a:t></a:r></a:p>`
  const box = shape(place(0, 0, 400, 39), run + below)
  const { objects } = convertDeck({
    slides: [box.replace('<a:bodyPr/>', `<a:bodyPr>${settings}</a:bodyPr>`)],
  })
  const [drawn] = nodesOfType(objects()[0]!, 'text')
  return drawn!.marks!.find(({ _ }) => _ === 'font_size')!.value
}

// No font is called Nowhere, so another stands in, which is what allows shrinking to 0.75. Empty
// paragraphs at the end don't count against the height, and five sentences would need less than
// that limit, so the size stays.
it('draws text smaller that has a line more than its author saw', () => {
  expect(sizeOf('Nowhere', sentence)).toBeLessThan(18)
  expect(sizeOf('Arial', sentence)).toBe(18)
  expect(sizeOf('Nowhere', sentence, '')).toBe(18)
  expect(sizeOf('Nowhere', 'The people', '<a:spAutoFit/>', '<a:p/><a:p/>')).toBe(18)
  // It can't ever have fitted.
  expect(sizeOf('Nowhere', sentence.repeat(5))).toBe(18)
})

it('sets lines as close as the file says only where the text is too high otherwise', () => {
  const lineHeightIn = (height: number) => {
    const text = `<a:p><a:r><a:rPr sz="1800"/><a:t>${sentence.repeat(3)}</a:t></a:r></a:p>`
    const settings = '<a:bodyPr><a:normAutofit lnSpcReduction="20000"/></a:bodyPr>'
    const { objects } = convertDeck({
      slides: [shape(place(0, 0, 400, height), text).replace('<a:bodyPr/>', settings)],
    })
    return nodesOfType(objects()[0]!, 'paragraph')[0]!.attrs!.lineHeight as number
  }
  // A reduction of 20 % leaves 0.8 in the low box. The ratio may be off by less than 0.05.
  expect(lineHeightIn(100) / lineHeightIn(200)).toBeCloseTo(0.8 / 0.87, 1)
  expect(lineHeightIn(100)).toBeLessThan(lineHeightIn(200))
})
