import { expect, it } from 'vitest'
import { lineHeightFactor } from './line-height.ts'

// The browser that draws the text has the last word.
it.each([
  ['Arial', 20, 40],
  ['Arial', 8, 12],
  ['Courier New', 16, 25],
  ['Courier New', 36, 54],
  ['Calibri', 11, 17.9],
  ['Cambria', 12, 21.5],
])('makes lines of %s in %s pt %s px high', (font, size, height) => {
  const factor = lineHeightFactor(height, size, font)
  const line = document.createElement('div')
  line.style.font = `11pt/${1.2 * factor} Arial`
  line.innerHTML = `<span style="font-size: ${size}pt"><span style="font-family: '${font}'">x</span></span>`
  document.body.append(line)
  // The engine gives lines whole pixels.
  expect(Math.abs(Math.round(line.getBoundingClientRect().height) - height)).toBeLessThan(0.6)
  line.remove()
})
