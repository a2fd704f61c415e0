import type { CellValue, SheetSnapshot } from '../../index.ts'

type Row = readonly CellValue[]

function toSnapshot(rows: readonly Row[], settings: SheetSnapshot = {}): SheetSnapshot {
  const cells = rows.map((row, at) => [at, Object.fromEntries(row.map((v, col) => [col, { v }]))])
  return { rowCount: 100, colCount: 26, cells: Object.fromEntries(cells), ...settings }
}

export const harvest = toSnapshot([
  ['Fruit', 'Crates', 'Price', 'Total'],
  ['Pears', 12, 4.5, '=B2*C2'],
  ['Apples', 30, 3.2, '=B3*C3'],
  ['Plums', 7, 6, '=B4*C4'],
])

const orchards = ['Hillside', 'Riverbank', 'Old Mill']
const fruits = ['Pears', 'Apples', 'Plums', 'Cherries']
const years = [2025, 2026]

/** The headers of the data, which the pivot tables beside it name their fields by */
export const salesFields = ['Orchard', 'Fruit', 'Year', 'Crates', 'Price'] as const

/** Each orchard lacks one fruit. The numbers mean nothing, and only have to differ. */
const salesRows = years.flatMap((year, y) =>
  orchards.flatMap((orchard, o) =>
    fruits
      .filter((_, f) => (o + f) % 4 !== 3)
      .map((fruit, f): Row => [orchard, fruit, year, 8 + ((o * 7 + f * 5 + y * 3) % 13), 3 + f]),
  ),
)

/** The wide columns are those in which the pivot tables have values, below long headers. */
export const sales = toSnapshot([salesFields, ...salesRows], {
  colSpans: [{ start: 8, end: 9, w: 140 }],
})
export const salesRange = {
  from: { row: 0, col: 0 },
  to: { row: salesRows.length, col: salesFields.length - 1 },
}
