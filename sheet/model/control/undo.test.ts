import { expect, it } from 'vitest'
import { FormulaPlugin } from '../../formula/depend/formula-plugin.ts'
import { SheetRange } from '../range/sheet-range.ts'
import { SheetCommentStore } from '../workbook/sheet-comment-store.ts'
import type { SheetSnapshot } from '../workbook/snapshot.ts'
import { createWorkbook } from '../workbook/testing/create-workbook.ts'
import type { Workbook } from '../workbook/workbook.ts'
import { WorkbookSerializer } from '../workbook/workbook-serializer.ts'
import { recordUndo } from './testing/record-undo.ts'

const size = 14

/** Every cell has something, for a cell that was made stays. */
function createFullSheet(other: string): SheetSnapshot {
  const formulas = ['=SUM(B2:C5)', `=${other}!C3+A1`, '=total*2', `=SUM(${other}!B:C)`, '=$D$4&B6']
  const getValue = (row: number, col: number) =>
    (row + col) % 3 === 0 ? formulas[(row * size + col) % formulas.length]! : row * 10 + col
  const indexes = Array.from({ length: size }, (_, at) => at)
  const cells = indexes.map(row => [
    row,
    Object.fromEntries(indexes.map(col => [col, { v: getValue(row, col) }])),
  ])
  return { rowCount: size, colCount: size, cells: Object.fromEntries(cells), cfs: [], drawing: [] }
}

function save(workbook: Workbook) {
  const serializer = new WorkbookSerializer(workbook)
  const byId = (a: { id: string }, b: { id: string }) => a.id.localeCompare(b.id)
  const sheets = workbook.listSheets().map(sheet => {
    const json = JSON.parse(workbook.getWorksheetSnapshotSync(sheet))
    return { ...json, hyperlinks: json.hyperlinks.sort(byId) }
  })
  const { order, sheets: tabs } = serializer.getIndex()
  const comments = serializer.getComment().sort(byId)
  return { order, tabs, sheets, define: serializer.getDefine(), comments }
}

/** The same numbers from 0 to `below` - 1 in every run. */
function createDice(seed: number): (below: number) => number {
  let state = seed
  return below => {
    state = (state * 48_271) % 2_147_483_647
    return state % below
  }
}

type Command = (workbook: Workbook, roll: (below: number) => number) => void

const getSheet = (workbook: Workbook, roll: (below: number) => number) =>
  workbook.listSheets()[roll(workbook.getSheetCount())]!

const commands: Command[] = [
  (workbook, roll) => {
    const typed = ['12', '50%', '1/2/2021', "'007", '=A1*2', 'text', '']
    const { controller } = getSheet(workbook, roll)
    controller.setDataAtCell([[roll(4), roll(4), typed[roll(typed.length)]]], 'edit')
  },
  (workbook, roll) => {
    const cells = [0, 1, 2].map(row => [row, roll(4), { bold: true, size: 8 + roll(4) }] as const)
    getSheet(workbook, roll).controller.setFont(cells, roll(2) === 0)
  },
  (workbook, roll) => {
    const border = roll(2) ? '#FF0000' : { left: '#00FF00' }
    getSheet(workbook, roll).controller.setBorder([[roll(4), roll(4), border]])
  },
  (workbook, roll) => {
    const { controller } = getSheet(workbook, roll)
    controller.alterGrid(roll(2) ? 'insert_row' : 'insert_col', roll(5), 1 + roll(3), roll(4))
  },
  (workbook, roll) => {
    const { controller } = getSheet(workbook, roll)
    controller.alterGrid(roll(2) ? 'remove_row' : 'remove_col', roll(4), 1 + roll(2))
  },
  (workbook, roll) => {
    getSheet(workbook, roll).controller.setNote([[roll(4), roll(4), roll(2) ? 'note' : null]])
  },
  (workbook, roll) => {
    const row = roll(4)
    getSheet(workbook, roll).controller.clearRangeData(new SheetRange(row, 0, row + 1, roll(4)))
  },
  (workbook, roll) => {
    const { sheetId } = getSheet(workbook, roll)
    const place = { sheetId, row: roll(4), col: roll(4), cellText: '' }
    workbook.getController().commentController.createComment(1, place)
  },
  (workbook, roll) => {
    const { controller } = getSheet(workbook, roll)
    const id = `link${roll(1_000_000)}`
    controller.addInternalLink({ id, row: roll(4), col: roll(4), display: '', location: 'Two!B4' })
  },
  (workbook, roll) => {
    const { sheetId } = getSheet(workbook, roll)
    workbook.getController().renameWorksheet(sheetId, `Sheet ${roll(1_000_000)}`)
  },
  (workbook, roll) => {
    workbook.getController().deleteWorksheet(getSheet(workbook, roll).sheetId)
  },
  workbook => {
    workbook.getController().reorderWorksheet(workbook.getOrder().reverse())
  },
]

it.each(Array.from({ length: 20 }, (_, at) => at + 1))(
  'undoes whatever was done, round %i',
  seed => {
    const roll = createDice(seed * 7919)
    const workbook = createWorkbook(
      { One: createFullSheet('Two'), Two: createFullSheet('One'), Three: createFullSheet('Two') },
      { plugins: [FormulaPlugin] },
    )
    workbook.setCommentStore(new SheetCommentStore())
    workbook.getNameManager().set('total', 'SUM(One!$B$2:$C$4)')
    for (const sheet of workbook.listSheets()) workbook.getController().recalcUnknownRefs(sheet)
    const before = save(workbook)
    const undo = recordUndo(workbook)
    for (let step = 0; step < 25; step++) commands[roll(commands.length)]!(workbook, roll)
    expect(save(workbook)).not.toEqual(before)
    undo()
    expect(save(workbook)).toEqual(before)
  },
)
