/*
 * Holds the one-line shortcut to the results of the full line breaker, so that a cell looks the
 * same whichever of the two lays it out. Texts that the shortcut must decline are checked as well.
 */
import { expect, it } from 'vitest'
import type { CellFont } from './cell-fonts.ts'
import { breakCellLines, createCellInlineItems, toTextFragment } from './cell-text.ts'
import { layoutSingleLine } from './single-line.ts'

const font: CellFont = { name: 'Arial', size: 12, clone: () => ({ ...font }), assign: () => {} }

it.each(['12,345.00', 'To AVOID kerning? Yes.', 'trailing space ', 'Łódź – 東京'])(
  'makes of %j what the line breaker does',
  text => {
    const block = layoutSingleLine(text, { font }, 'ltr', 1000)!
    const [line] = breakCellLines(
      createCellInlineItems([{ text, level: 0 }], { font }),
      undefined,
      1000,
    )
    const fragment = toTextFragment(line!.inlines[0]!)
    // TextLine rounds its height up, so the breaker's is rounded here too; the baseline below is
    // compared unrounded.
    expect([block.getWidth(), block.getHeight()]).toEqual([
      fragment.getWidth(),
      Math.ceil(line!.metrics.height),
    ])
    expect([...block][0]!.baselineOffset).toBe(line!.metrics.lineBoxAscent)
  },
)

// Each case is declined for a reason of its own: a line feed, too little width, letters that run
// right to left, and no text.
it.each([
  ['two\nlines', 1000],
  ['too wide', 20],
  ['שלום', 1000],
  ['', 1000],
])('leaves %j in %i px to the line breaker', (text, width) => {
  expect(layoutSingleLine(text, { font }, 'ltr', width)).toBeUndefined()
})
