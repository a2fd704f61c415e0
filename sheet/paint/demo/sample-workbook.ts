/*
 * Holds the data of a small sales sheet and builds a workbook snapshot from it. Cells name their
 * style, which becomes a number that points into the style lists, and these point on to fonts,
 * fills, alignments, borders and number formats. The rows are written as plain arrays and turned
 * into objects keyed by index, the form that the snapshot takes.
 */
import type { CellJson, CellsJson, WorkbookSnapshot } from '../../model/workbook/snapshot.ts'

/** Names of the styles below, in their order: the first one is 1. */
const styleNames = [
  'title',
  'head',
  'money',
  'percent',
  'total',
  'wrapped',
  'link',
  'red',
  'struck',
  'large',
  'huge',
  'boxed',
  'dark',
  'centered',
  'right',
  'clipped',
  'top',
  'date',
] as const

/**
 * 'money' is at index 2 and gives 3, the third entry of `styles`, which picks the first number
 * format. Names and entries must therefore stay in step: a name added in the middle needs its
 * entry at the same place. Cells without a style get 0.
 */
const cell = (v: CellJson['v'], style?: (typeof styleNames)[number]): CellJson => ({
  v,
  s: style ? styleNames.indexOf(style) + 1 : 0,
})

/**
 * Border colours are written with "#" here, those of fonts and fills without.
 */
const black = '#000000'

/**
 * The position in the arrays is the address, and `null` keeps a place free. The sums rely on this:
 * B3:B5 are the lines at index 2 to 4, so 1234.5 and -80 give 1154.5. A line put in between also
 * moves cells away from the heights, groups and note set by index in `createSampleWorkbook`.
 */
const rows: (CellJson | null)[][] = [
  [cell('Sales of the first quarter', 'title')],
  [cell('Article', 'head'), cell('Price', 'head'), cell('Sold', 'head'), cell('Share', 'head')],
  [cell('Pears'), cell(1234.5, 'money'), cell(17), cell(0.125, 'percent')],
  [cell('Plums, the small yellow ones that come in July'), null, null, cell(0.5, 'percent')],
  [cell('Quinces'), cell(-80, 'money'), cell(3), cell(0.375, 'percent')],
  [cell('Total', 'total'), cell('=SUM(B3:B5)', 'total'), cell('=SUM(C3:C5)', 'total')],
  [cell('A long text that is wrapped in its cell, line by line', 'wrapped'), cell(true)],
  [cell('Visit the shop', 'link'), cell(123456789012345), null, cell('=1/0')],
  [cell('Struck', 'struck'), cell('18 pt', 'large'), cell('34 pt', 'huge')],
  [cell('שלום עולם'), cell('123 שלום'), cell('مرحبا بالعالم'), cell('abc שלום 12')],
  [
    cell('Boxed', 'boxed'),
    null,
    cell('Dark', 'dark'),
    cell('Centered over both sides', 'centered'),
  ],
  [null, null, cell('Runs to the left of its own cell', 'right')],
  [
    cell('Clipped at its own right end', 'clipped'),
    null,
    cell('Top', 'top'),
    cell('=DATE(2024,3,1)'),
  ],
  [
    {
      v: {
        t: 'r',
        v: [
          { tx: 'Red ', s: { b: true, c: 'FF0000' } },
          { tx: 'and ' },
          { tx: 'green', s: { i: true, u: true, c: '00803C' } },
        ],
      },
    },
    cell(45352.5, 'date'),
  ],
]

/**
 * `entries()` gives pairs of column index and cell, with `null` for the free places.
 */
const cells: CellsJson = Object.fromEntries(
  rows.map((line, row) => [row, Object.fromEntries(line.entries())]),
)

/** With the short keys of files. */
const style: unknown = {
  // Places in the lists below, counted from 1: [0, font, fill, alignment, border, number format], and whether quoted
  styles: [
    [0, 1, 0, 1, 0, 0, 0],
    [0, 2, 1, 1, 1, 0, 0],
    [0, 0, 0, 0, 0, 1, 0],
    [0, 0, 0, 0, 0, 2, 0],
    [0, 3, 2, 0, 2, 1, 0],
    [0, 0, 0, 2, 0, 0, 0],
    [0, 4, 0, 0, 0, 0, 0],
    [0, 5, 0, 0, 0, 0, 0],
    [0, 6, 0, 0, 0, 0, 0],
    [0, 7, 0, 0, 0, 0, 0],
    [0, 8, 0, 0, 0, 0, 0],
    [0, 0, 0, 0, 3, 0, 0],
    [0, 9, 3, 0, 0, 0, 0],
    [0, 0, 0, 1, 0, 0, 0],
    [0, 0, 0, 3, 0, 0, 0],
    [0, 0, 0, 4, 0, 0, 0],
    [0, 0, 0, 5, 0, 0, 0],
    [0, 0, 0, 0, 0, 3, 0],
  ],
  fonts: [
    { n: 'Arial', sz: 14, b: true },
    { b: true, c: 'FFFFFF' },
    { b: true },
    { u: true, c: '0086E5' },
    { c: 'FF0000' },
    { s: true },
    { sz: 18, u: true },
    { sz: 34, u: true },
    { c: 'FFFFFF' },
  ],
  fills: [{ bg: '4472C4' }, { bg: 'D9E2F3' }, { bg: '203040' }],
  alignments: [
    { h: 'center', v: 'middle' },
    { v: 'top', w: 'wrap' },
    { h: 'right' },
    { w: 'clip' },
    { v: 'top' },
  ],
  borders: [
    { b: [null, null, black, null] },
    { b: [black, null, black, null] },
    { b: ['#C00000', '#C00000', '#C00000', '#C00000'] },
  ],
  numberFormats: [{ fc: '#,##0.00;[Red]-#,##0.00' }, { fc: '0.0%' }, { fc: 'd mmm yyyy h:mm' }],
}

/** A sheet with a cell of each kind; its last column is hidden, and its rows are in groups. */
export function createSampleWorkbook(rightToLeft = false): WorkbookSnapshot {
  // Each call gets a deep copy, as `cells` and `style` are shared by the whole module: a workbook
  // that changes its snapshot can't affect another one. Row and column indices in here count from
  // 0, so the merge covers A1 to D1, under the title.
  return structuredClone<WorkbookSnapshot>({
    index: {
      order: ['sh_1'],
      sheets: { sh_1: { title: 'Sales' } },
      maxIndex: 1,
      schemaVersion: 5,
    },
    style: style as WorkbookSnapshot['style'],
    sh_1: {
      rowCount: 100,
      colCount: 26,
      global: { h: 21, w: 90 },
      rows: {
        2: { outlineLevel: 1 },
        3: { outlineLevel: 2 },
        4: { outlineLevel: 1 },
        11: { h: 40 },
        12: { h: 40 },
        15: { hidden: true },
      },
      colSpans: [{ start: 6, end: 6, hidden: true }],
      cells,
      mergeCells: [[0, 0, 0, 3]],
      fixedRowTop: 2,
      fixedColumnLeft: 1,
      notes: [{ row: 2, col: 0, text: 'Fresh' }],
      rightToLeft,
    },
  })
}
