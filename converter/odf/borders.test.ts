/*
 * Checks which style and width `makeBorders` gives double lines, by their whole width and that of
 * their parts.
 */
import { expect, it } from 'vitest'
import { makeBorders } from './borders.ts'

// A gap of 0.09cm is about 2.55pt, is held at 1.5pt, and gives 12 eighths.
it.each([
  ['thin lines far apart', '3.5pt double #000000', '0.02cm 0.09cm 0.01cm', 'thinThickLargeGap 12'],
  ['equal parts', '3pt double #000000', '1pt 1pt 1pt', 'double 8'],
  ['lines whose parts the file leaves open', '3pt double #000000', '', 'double 8'],
  ['lines too thin to be seen as two', '0.9pt double #000000', '0.1pt 0.7pt 0.1pt', 'single 7'],
])('draws double lines with %s', (_what, border, widths, drawn) => {
  // Sides without a border are left out, so the bottom one comes first.
  const [bottom] = makeBorders(
    new Map([
      ['fo:border-bottom', border],
      ['style:border-line-width-bottom', widths],
    ]),
  )
  expect(`${bottom!.attributes['w:val']} ${bottom!.attributes['w:sz']}`).toBe(drawn)
})
