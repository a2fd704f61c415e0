/*
 * Checks which texts may have their letters set apart, and that a ruler's canvas widths match what
 * the page lays out for the same text.
 */
import { expect, it } from 'vitest'
import { toCanvasTextStyle } from './canvas-text-style.ts'
import { fitStyles, hasSeparateLetters } from './letter-fit.ts'
import { TextRuler } from './text-ruler.ts'

// One character outside the allowed ranges, such as the combining accent U+0301, decides for the
// whole text.
it.each([
  ['ﬁeld AV', true],
  ['a.b/\u200bAV', true],
  ['e\u0301', false],
  ['مرحبا', false],
])('knows whether the letters of %j may stand apart', (text, expected) => {
  expect(hasSeparateLetters(text)).toBe(expected)
})

it.each([
  ['joined', '国）：（（国、）国'],
  ['joined', '国“‘国’”国'],
  ['apart', '“‘a’”, “b”'],
] as const)(
  'measures %s East Asian points side by side as wide as they are drawn',
  (letterFit, text) => {
    const element = document.createElement('span')
    element.textContent = text
    element.style.cssText = 'font: 100px "Noto Sans CJK SC", sans-serif; white-space: pre'
    for (const [name, value] of Object.entries(fitStyles[letterFit]))
      element.style.setProperty(name, value)
    document.body.append(element)
    const ruler = new TextRuler(document.createElement('canvas').getContext('2d')!)
    const style = toCanvasTextStyle({ font: '100px "Noto Sans CJK SC", sans-serif' })
    ruler.setStyle({ ...style, letterFit })
    // 1 px is a hundredth of the font's size, so a single point set closer on one side only would
    // exceed it.
    expect(
      Math.abs(ruler.measure(text).width - element.getBoundingClientRect().width),
    ).toBeLessThan(1)
    element.remove()
  },
)
