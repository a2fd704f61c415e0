/*
 * Runs the sheet controller on small sheets and checks what reaches cells, hooks and plugins.
 * Small plugin classes either record the calls they get or copy plain values, and a partial pivot
 * table manager gives the sheet a table at a fixed place. The cases cover inserting and removing
 * lines around that table, writing into it, taking cells out of rules, clearing a range and moving
 * cells onto themselves.
 */
import { expect, it } from 'vitest'
import { FormulaPlugin } from '../../../formula/depend/formula-plugin.ts'
import type { Coord } from '../../../range/coord.ts'
import { SheetRange } from '../../../range/sheet-range.ts'
import { rangesToLabels } from '../../../syntax/range-address.ts'
import type { Sheet } from '../../cells/sheet.ts'
import type { FillData } from '../../plugin/editing-plugins.ts'
import { SheetPlugin } from '../../plugin/sheet-plugin.ts'
import type { PivotTables } from '../../workbook/features.ts'
import { createSheet } from '../../workbook/testing/create-workbook.ts'
import type { AlterKind } from './sheet-controller.ts'

/** A sheet of ten rows and ten columns with a pivot table in C3:E5. */
function createPivotSheet() {
  const sheet = createSheet({ rowCount: 10, colCount: 10 })
  const range = new SheetRange(2, 2, 4, 4)
  const tables: Partial<PivotTables> = {
    listPivotTableLocations: () => [{ id: 'p', cacheId: 'c', location: { range, pageRanges: [] } }],
    onAlterGrid: () => {},
  }
  Object.assign(sheet.workbook, { pivotTableManager: tables })
  return sheet
}

// The table fills the indexes 2 to 4 both ways. Inserting at row 3 would split it and is refused,
// at row 2 it moves down whole. Removing rows 2 to 4 takes all of it, rows 4 and 5 only a part. An
// amount of 0 counts as one, -1 inserts nothing, and removing all ten rows leaves the sheet as it
// was.
it.each<[AlterKind, index: number, amount: number, rows: number, cols: number]>([
  ['insert_row', 0, 2, 12, 10],
  ['insert_row', 2, 0, 11, 10],
  ['insert_row', 3, 1, 10, 10],
  ['insert_col', 4, 1, 10, 10],
  ['insert_col', 99, 2, 10, 12],
  ['insert_row', 5, -1, 10, 10],
  ['remove_row', 2, 3, 7, 10],
  ['remove_row', 4, 2, 10, 10],
  ['remove_row', 8, 9, 8, 10],
  ['remove_row', 0, 10, 10, 10],
  ['remove_col', 0, 0, 10, 9],
])('cuts no pivot table and keeps a line: %s at %i, %i', (kind, index, amount, rows, cols) => {
  const sheet = createPivotSheet()
  sheet.controller.alterGrid(kind, index, amount)
  expect(sheet.getDimensionStateJSON()).toEqual({ rowCount: rows, colCount: cols })
})

it('leaves the values of a pivot table to it, and grows for others', () => {
  const sheet = createPivotSheet()
  const grown: unknown[] = []
  // Keeps index, amount, reference line and the mark for implicit growth.
  sheet.addHook('afterCreateRow', (_, ...args: unknown[]) => grown.push(args.slice(0, 4)))
  const write = (value: string, source?: string) =>
    sheet.controller.setDataAtCell(
      [
        [2, 2, value],
        [11, 0, value],
      ],
      source,
    )
  write('a')
  expect([sheet.getDataAtCell(2, 2), sheet.getDataAtCell(11, 0)]).toEqual([undefined, 'a'])
  write('b', 'pivotTable')
  expect(sheet.getDataAtCell(2, 2)).toBe('b')
  // One entry for two writes: the first adds two rows at index 10, modelled on row 9, and the
  // second finds room already.
  expect(grown).toEqual([[10, 2, 9, true]])
})

/** Notes what becomes of the ranges of rules. */
class Rules extends SheetPlugin {
  /**
   * Taking out B2 cuts the first rule in pieces, misses the second and uses up the last. In the
   * third, the rest A3:C3 touches A4:C6 and joins it to A3:C6.
   */
  readonly cfs = [
    { id: 'block', ranges: [new SheetRange(0, 0, 2, 2)] },
    { id: 'elsewhere', ranges: [new SheetRange(5, 5, 5, 5)] },
    { id: 'stacked', ranges: [new SheetRange(3, 0, 5, 2), new SheetRange(0, 0, 2, 2)] },
    { id: 'cell', ranges: [new SheetRange(1, 1, 1, 1)] },
  ]
  readonly changes: [id: string, ranges: string[]][] = []

  constructor(sheet: Sheet) {
    super(sheet, 'orliConditionalFormat')
  }

  /**
   * An empty list stands for a removed rule.
   */
  removeCf(id: string): void {
    this.changes.push([id, []])
  }

  updateCfRanges(id: string, ranges: readonly SheetRange[]): void {
    this.changes.push([id, rangesToLabels(ranges)])
  }
}

it('keeps what is left of conditional formats, in order', () => {
  const sheet = createSheet({}, [Rules])
  sheet.controller.removeRangeCf(new SheetRange(1, 1, 1, 1))
  expect((sheet.getCfPlugin() as unknown as Rules).changes).toEqual([
    ['block', ['A1:C1', 'A2', 'C2', 'A3:C3']],
    ['stacked', ['A1:C1', 'A2', 'C2', 'A3:C6']],
    ['cell', []],
  ])
})

it('clears values and looks, and keeps quote prefixes and notes', () => {
  const sheet = createSheet()
  const { controller } = sheet
  const range = new SheetRange(0, 0, 1, 1)
  // The matrices are smaller than the range, so only A1 becomes bold and quoted; the other cells
  // get the defaults.
  controller.setRangeFormat(range, { font: [[{ bold: true }]], quotePrefix: [[true]] })
  controller.setRangeData(range, [['text'], [1, 2]])
  controller.setNote([
    [0, 0, 'note'],
    [1, 1, null],
  ])
  controller.clearRangeData(range)
  const cell = sheet.getCellModel(0, 0)!
  expect([cell.value, cell.note, cell.getCellStyle().toStyleJSON()]).toEqual([
    null,
    'note',
    { font: {}, fill: {}, alignment: {}, border: {}, nf: {}, quoteprefix: true },
  ])
  // The note outlives `clearRangeData` and goes only with this call.
  controller.clearRangeRelated(range)
  expect(sheet.getCellNote(0, 0)).toBeFalsy()
})

/** Copies values and nothing else. */
class Fill extends SheetPlugin {
  constructor(sheet: Sheet) {
    super(sheet, 'orliAutofill')
  }

  getAutofillData(range: SheetRange): FillData {
    const { sheet } = this
    const cols = range.listCols()
    return { data: range.listRows().map(row => cols.map(col => sheet.getDataAtCell(row, col))) }
  }

  populateAutofillData(from: Coord, to: Coord, { data }: FillData): void {
    const values = data as readonly unknown[][]
    // No source is passed, so a formula or text is written as it is and not read as typed.
    this.sheet.controller.setRangeData(SheetRange.fromRange({ from, to }), values)
  }
}

it('moves cells onto their neighbours, and references with them', () => {
  const cells = { 0: { 0: { v: 7 }, 2: { v: '=A1+A2' } }, 1: { 0: { v: '=A1*2' } } }
  const sheet = createSheet({ rowCount: 3, colCount: 3, cells }, [FormulaPlugin, Fill])
  // Source and target share A2: its formula has to reach A3, and the 7 from A1 takes its place.
  // References to both cells shift down by one row.
  sheet.controller.moveRange(new SheetRange(0, 0, 1, 0), new SheetRange(1, 0, 2, 0))
  const places = [0, 1, 2].map(row => sheet.getDataAtCell(row, 0) ?? null)
  expect(places).toEqual([null, 7, '=A2*2'])
  expect(sheet.getDataAtCell(0, 2)).toBe('=A2+A3')
})
