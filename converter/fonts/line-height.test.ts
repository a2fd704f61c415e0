import { expect, it } from 'vitest'
import { fitLine } from './line-height.ts'

// The browser that draws the text has the last word.
it.each([
  ['Arial', 20, 40],
  ['Arial', 8, 12],
  ['Courier New', 16, 25],
  ['Courier New', 36, 54],
  ['Calibri', 11, 17.9],
  ['Cambria', 12, 21.5],
  ['Calibri', 3, 4.8],
  ['Arial', 4, 6.4],
  ['Arial', 11, 1],
])('makes lines of %s in %s pt %s px high', (font, size, height) => {
  const { factor, ascent, height: promised } = fitLine(height, size, font)
  const line = document.createElement('div')
  line.style.font = `11pt/${1.2 * factor} Arial`
  line.innerHTML = `<span style="font-size: ${size}pt"><span style="font-family: '${font}'">x</span></span>`
  document.body.append(line)
  // The engine gives lines whole pixels.
  const { top, height: drawn } = line.getBoundingClientRect()
  expect(Math.round(drawn)).toBe(promised)
  expect(Math.abs(promised - height)).toBeLessThan(0.61)
  // A line doesn't end above what stands on its baseline.
  const mark = document.createElement('i')
  mark.style.display = 'inline-block'
  line.querySelector('span span')!.append(mark)
  const baseline = mark.getBoundingClientRect().bottom - top
  expect(Math.abs(baseline - ascent)).toBeLessThan(0.6)
  line.remove()
})
