/*
 * Plays random commands on a workbook whose sheets refer to other sheets, then undoes them one by
 * one and compares the state after each undo with the one saved before that command. The rolls
 * come from a seeded generator, so a failing round can be repeated by its number. `recordUndo`
 * supplies the step counts to return to, and `save` the form in which states are compared. One
 * generator picks both the commands and their arguments, so a roll added or left out changes what
 * follows in the round.
 */
import { expect, it } from 'vitest'
import { FormulaPlugin } from '../../formula/depend/formula-plugin.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { StyleType, StyleValue } from '../style/cell-style-setters.ts'
import { SheetCommentStore } from '../workbook/sheet-comment-store.ts'
import type { SheetSnapshot } from '../workbook/snapshot.ts'
import { createWorkbook } from '../workbook/testing/create-workbook.ts'
import type { Workbook } from '../workbook/workbook.ts'
import { WorkbookSerializer } from '../workbook/workbook-serializer.ts'
import { recordUndo } from './testing/record-undo.ts'

/**
 * Leaves room around the commands: the farthest a range move reaches is index 8, from a start at
 * 3, 2 more for its extent and 3 for the shift.
 */
const size = 14

/** Every cell has something, for a cell that was made stays. */
function createFullSheet(other: string): SheetSnapshot {
  const formulas = ['=SUM(B2:C5)', `=${other}!C3+A1`, '=total*2', `=SUM(${other}!B:C)`, '=$D$4&B6']
  // Every third diagonal holds formulas. Row 1, column 2 has the sum 3, and (14 + 2) % 5 = 1 picks
  // the second formula, while row 1, column 1 holds the number 11. C2 thus adds A1, whose own
  // `SUM(B2:C5)` takes in C2, so there are circular references as well.
  const getValue = (row: number, col: number) =>
    (row + col) % 3 === 0 ? formulas[(row * size + col) % formulas.length]! : row * 10 + col
  const indexes = Array.from({ length: size }, (_, at) => at)
  const cells = indexes.map(row => [
    row,
    Object.fromEntries(indexes.map(col => [col, { v: getValue(row, col) }])),
  ])
  // Both lists are there even though empty: `renameSheetInSnapshot` gives false without them when
  // a name changes.
  return { rowCount: size, colCount: size, cells: Object.fromEntries(cells), cfs: [], drawing: [] }
}

/**
 * All that is saved. Cells and lines count by what each place holds and looks like, for an undo may leave
 * an empty cell with the look of its row.
 */
function save(workbook: Workbook) {
  const serializer = new WorkbookSerializer(workbook)
  // What comes back is the last of its kind.
  const sort = <Item>(list: readonly Item[], getId: (item: Item) => string) =>
    [...list].sort((a, b) => getId(a).localeCompare(getId(b)))
  const sheets = workbook.listSheets().map(sheet => ({
    links: sort(serializer.getHyperlinks(sheet), ({ id }) => id),
    places: Array.from({ length: sheet.countRows() }, (_, row) =>
      Array.from({ length: sheet.countCols() }, (_, col) => {
        // A missing cell and one without value or note are to compare equal: the defaults stand in
        // for undefined, and `join` writes null as empty text.
        const { value = null, note = '' } = sheet.getCellModel(row, col) ?? {}
        const look = JSON.stringify(sheet.getComputedCellStyle(row, col).toStyleJSON())
        return [value, note, look].join(' ')
      }),
    ),
  }))
  const { order, sheets: tabs } = serializer.getIndex()
  const comments = sort(serializer.getComment(), ({ id }) => id)
  const rules = sort(serializer.getProtection(), ({ ruleId }) => ruleId)
  return { order, tabs, sheets, define: serializer.getDefine(), comments, rules }
}

/** The same numbers from 0 to `below` - 1 in every run. */
function createDice(seed: number): (below: number) => number {
  let state = seed
  return below => {
    // The product stays below 2 ** 47, so it is exact as a number. A seed of 0 would give 0
    // forever.
    state = (state * 48_271) % 2_147_483_647
    return state % below
  }
}

type Command = (workbook: Workbook, roll: (below: number) => number) => void

const getSheet = (workbook: Workbook, roll: (below: number) => number) =>
  workbook.listSheets()[roll(workbook.getSheetCount())]!

const styles: [StyleType, StyleValue][] = [
  ['Font', { bold: true }],
  ['Font', null],
  ['Fill', { bg: 'FFEE00' }],
  ['Alignment', { halign: 'right' }],
  ['Format', '0.00%'],
  ['Border', '#0000FF'],
]

/**
 * Picked by position in `Object.keys`, so adding or moving an entry changes what the rounds play.
 */
const commands: Record<string, Command> = {
  type(workbook, roll) {
    // A number, a percentage, a date, a quoted number, a formula, a text and nothing, for typing
    // may touch more of a cell than its value.
    const typed = ['12', '50%', '1/2/2021', "'007", '=A1*2', 'text', '']
    const { controller } = getSheet(workbook, roll)
    controller.setDataAtCell([[roll(4), roll(4), typed[roll(typed.length)]]], 'edit')
  },
  styleCells(workbook, roll) {
    const [type, value] = styles[roll(styles.length)]!
    const cells = [0, 1, 2].map(row => [row, roll(4), value] as const)
    getSheet(workbook, roll).controller.setStyleByType(type, cells, roll(2) === 0)
  },
  drawSide(workbook, roll) {
    getSheet(workbook, roll).controller.setBorder([[roll(4), roll(4), { left: '#00FF00' }]])
  },
  styleLines(workbook, roll) {
    const { controller } = getSheet(workbook, roll)
    const [type, value] = styles[roll(styles.length)]!
    // Sheet, row and column get a third of the rolls each: 1/3 here, then half of the remaining
    // 2/3 for either line.
    if (roll(3) === 0) controller.setGlobalStyle(type, value)
    else if (roll(2)) controller.setRowStyle(type, [[roll(4), value]])
    else controller.setColStyle(type, [[roll(4), value]])
  },
  insertLines(workbook, roll) {
    const { controller } = getSheet(workbook, roll)
    const index = roll(5)
    // The line at the index or the one before it, which is -1 for index 0.
    const reference = index - roll(2)
    controller.alterGrid(roll(2) ? 'insert_row' : 'insert_col', index, 1 + roll(3), reference)
  },
  removeLines(workbook, roll) {
    const { controller } = getSheet(workbook, roll)
    controller.alterGrid(roll(2) ? 'remove_row' : 'remove_col', roll(4), 1 + roll(2))
  },
  moveReferences(workbook, roll) {
    const { controller } = getSheet(workbook, roll)
    const [row, col] = [roll(4), roll(4)]
    const source = new SheetRange(row, col, row + roll(3), col + roll(3))
    // The clone keeps `source` as it was while the copy is shifted. Both shifts can be 0 and the
    // target sheet has its own roll, so a move may end where it began.
    const target = source.clone().shiftOffset({ row: roll(4), col: roll(4) })
    controller.moveFormulaRange(source, getSheet(workbook, roll).sheetId, target, false)
  },
  loseReferences(workbook, roll) {
    const row = roll(4)
    getSheet(workbook, roll).controller.removeFormulaRange(new SheetRange(row, 0, row + 1, roll(4)))
  },
  note(workbook, roll) {
    getSheet(workbook, roll).controller.setNote([[roll(4), roll(4), roll(2) ? 'note' : null]])
  },
  clear(workbook, roll) {
    const row = roll(4)
    getSheet(workbook, roll).controller.clearRangeData(new SheetRange(row, 0, row + 1, roll(4)))
  },
  comment(workbook, roll) {
    const { sheetId } = getSheet(workbook, roll)
    const place = { sheetId, row: roll(4), col: roll(4), cellText: '' }
    workbook.getController().commentController.createComment(1, place)
  },
  link(workbook, roll) {
    const { controller } = getSheet(workbook, roll)
    const id = `link${roll(1_000_000)}`
    const location = `${roll(2) ? 'One' : 'Two'}!B${1 + roll(4)}`
    controller.addInternalLink({ id, row: roll(4), col: roll(4), display: '', location })
  },
  protect(workbook, roll) {
    const { sheetId } = getSheet(workbook, roll)
    const blocks = ['B2', '3:5', 'A:B']
    const type = roll(2) ? 'range' : 'worksheet'
    // A range rule takes one block, a worksheet rule the whole list.
    const range = type === 'range' ? blocks[roll(3)]! : blocks
    const rule = { type, range, sheetId, creator: 1, acl: null, description: '' }
    workbook.getController().ruleController.create({ ...rule, ruleId: `rule${roll(1_000_000)}` })
  },
  rename(workbook, roll) {
    const { sheetId } = getSheet(workbook, roll)
    // The space means that formulas have to quote the new name, as in `'Sheet 42'!A1`.
    workbook.getController().renameWorksheet(sheetId, `Sheet ${roll(1_000_000)}`)
  },
  toggleSheet(workbook, roll) {
    const { sheetId } = getSheet(workbook, roll)
    workbook.getController().setWorksheetHidden(sheetId, !workbook.isSheetHidden(sheetId))
  },
  deleteSheet(workbook, roll) {
    workbook.getController().deleteWorksheet(getSheet(workbook, roll).sheetId)
  },
  reorder(workbook) {
    workbook.getController().reorderWorksheet(workbook.getOrder().reverse())
  },
  changeName(workbook, roll) {
    const { nameController } = workbook.getController()
    // The name stays and its range ends at row 1 to 9 of column B, which the `=total*2` cells
    // depend on.
    nameController.modify('total', { name: 'total', value: `SUM(One!$A$1:$B$${1 + roll(9)})` })
  },
}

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
    // Recording starts after the set-up, so that the stack holds just what the commands did.
    const record = recordUndo(workbook)
    const names = Object.keys(commands)
    const history: { name: string; count: number; before: unknown }[] = []
    for (let step = 0; step < 25; step++) {
      const name = names[roll(names.length)]!
      history.push({ name, count: record.countChanges(), before: save(workbook) })
      commands[name]!(workbook, roll)
    }
    // Goes backwards, as a state can be reached only once all later commands are undone. Where a
    // command added no step, `undoTo` does nothing and the state must match all the same.
    for (const { name, count, before } of history.reverse()) {
      record.undoTo(count)
      expect(save(workbook), `before ${name}`).toEqual(before)
    }
  },
)
