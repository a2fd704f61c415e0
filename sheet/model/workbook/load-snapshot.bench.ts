/*
 * Measures how long a large workbook takes to load, next to the time that parsing its JSON takes
 * by itself. Both benchmarks share one text that is built beforehand, so building it isn't
 * measured.
 */
import { bench, describe } from 'vitest'
import { Sheet } from '../cells/sheet.ts'
import { editableFeatures } from '../control/editable-features.ts'
import { LocaleHelper } from '../locale/locale-helper.ts'
import { loadSheets } from './load-sheets.ts'
import type { SheetSnapshot, WorkbookSnapshot } from './snapshot.ts'
import { Workbook } from './workbook.ts'

const colCount = 50
const rowCount = 20_000

/** A million cells: numbers, whole and not, and short texts, half of them with a style. */
function createText(): string {
  const values = [(n: number) => n, (n: number) => n / 7, (n: number) => `Item ${n % 1000}`]
  const cells: Record<number, Record<number, object>> = {}
  for (let row = 0; row < rowCount; row++) {
    const line: Record<number, object> = {}
    for (let col = 0; col < colCount; col++) {
      // The three kinds take turns by column: row 1, column 2 has n = 52 and so holds `Item 52`,
      // without a style because 2 is even; column 1 beside it holds 51 / 7 with style 1.
      const v = values[col % 3]!(row * colCount + col)
      line[col] = col % 2 ? { s: 1, v } : { v }
    }
    cells[row] = line
  }
  const sheet: SheetSnapshot = { rowCount, colCount, cells }
  return JSON.stringify({
    index: { order: ['sh_1'], sheets: { sh_1: { title: 'Data' } } },
    style: {
      styles: [[0, 0, 0, 0, 0, 0, 0]],
      fonts: [],
      fills: [],
      alignments: [],
      borders: [],
      numberFormats: [],
    },
    sh_1: sheet,
  })
}

describe('a million cells', () => {
  const text = createText()

  bench('reading the JSON alone', () => {
    JSON.parse(text)
  })
  bench('reading the JSON and loading it', async () => {
    // Parsed anew in each run, because loading takes the snapshot apart.
    const snapshot: WorkbookSnapshot = JSON.parse(text)
    const constants = { MAX_CELL_COUNT: 0, PIVOT_TABLE_ENABLED: false }
    const steps = loadSheets(
      new Workbook(new LocaleHelper(), Sheet, [], constants, false, editableFeatures),
      snapshot,
    )
    for await (const _ of steps) {
      // Each step does its work by being asked for.
    }
  })
})
