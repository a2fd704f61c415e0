/*
 * An unclosed CDATA section or comment swallows the rest of the sheet, so only the first of three
 * cells is reported.
 */
import { expect, it } from 'vitest'
import { scanCells } from './scan-cells.ts'

it.each(['<![CDATA[', '<!--'])('looks only once for the end of a "%s" that has none', open => {
  const values: (string | undefined)[] = []
  scanCells(`<row>${`<c><v>1${open}2</v></c>`.repeat(3)}</row>`, {
    startRow: () => {},
    cell: ({ value }) => values.push(value),
    endRow: () => {},
  })
  expect(values).toEqual(['1'])
})
