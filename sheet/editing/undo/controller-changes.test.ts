import { expect, it } from 'vitest'
import { createDraw, type Draw } from '#common/testing/seeded-draw.ts'
import { FormulaPlugin } from '../../formula/depend/formula-plugin.ts'
import type { StyleType, StyleValue } from '../../model/style/cell-style-setters.ts'
import { SheetCommentStore } from '../../model/workbook/sheet-comment-store.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { CommandExecutor } from '../execute/command-executor.ts'
import { save } from '../testing/editable-workbook.ts'
import { ActionAccumulator } from './action-accumulator.ts'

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

/** An undo brings comments back as the last ones of their sheet. */
function saveSorted(workbook: Workbook) {
  const saved = save(workbook) as { readonly comments: readonly { readonly id: string }[] }
  return { ...saved, comments: saved.comments.toSorted((a, b) => a.id.localeCompare(b.id)) }
}

type Command = (workbook: Workbook, draw: Draw) => void

const getSheet = (workbook: Workbook, draw: Draw) =>
  workbook.listSheets()[draw(workbook.getSheetCount())]!

const styles: [StyleType, StyleValue][] = [
  ['Font', { bold: true }],
  ['Font', null],
  ['Fill', { bg: 'FFEE00' }],
  ['Alignment', { halign: 'right' }],
  ['Format', '0.00%'],
  ['Border', '#0000FF'],
]

const commands: Record<string, Command> = {
  type(workbook, draw) {
    const typed = ['12', '50%', '1/2/2021', "'007", '=A1*2', 'text', '']
    const { controller } = getSheet(workbook, draw)
    controller.setDataAtCell([[draw(4), draw(4), typed[draw(typed.length)]]], 'edit')
  },
  styleCells(workbook, draw) {
    const [type, value] = styles[draw(styles.length)]!
    const cells = [0, 1, 2].map(row => [row, draw(4), value] as const)
    getSheet(workbook, draw).controller.setStyleByType(type, cells, draw(2) === 0)
  },
  drawSide(workbook, draw) {
    getSheet(workbook, draw).controller.setBorder([[draw(4), draw(4), { left: '#00FF00' }]])
  },
  styleLines(workbook, draw) {
    const { controller } = getSheet(workbook, draw)
    const [type, value] = styles[draw(styles.length)]!
    if (draw(3) === 0) controller.setGlobalStyle(type, value)
    else if (draw(2)) controller.setRowStyle(type, [[draw(4), value]])
    else controller.setColStyle(type, [[draw(4), value]])
  },
  insertLines(workbook, draw) {
    const { controller } = getSheet(workbook, draw)
    const index = draw(5)
    const reference = index - draw(2)
    controller.alterGrid(draw(2) ? 'insert_row' : 'insert_col', index, 1 + draw(3), reference)
  },
  removeLines(workbook, draw) {
    const { controller } = getSheet(workbook, draw)
    controller.alterGrid(draw(2) ? 'remove_row' : 'remove_col', draw(4), 1 + draw(2))
  },
  moveReferences(workbook, draw) {
    const { controller } = getSheet(workbook, draw)
    const [row, col] = [draw(4), draw(4)]
    const source = new SheetRange(row, col, row + draw(3), col + draw(3))
    const target = source.clone().shiftOffset({ row: draw(4), col: draw(4) })
    controller.moveFormulaRange(source, getSheet(workbook, draw).sheetId, target, false)
  },
  loseReferences(workbook, draw) {
    const row = draw(4)
    getSheet(workbook, draw).controller.removeFormulaRange(new SheetRange(row, 0, row + 1, draw(4)))
  },
  note(workbook, draw) {
    getSheet(workbook, draw).controller.setNote([[draw(4), draw(4), draw(2) ? 'note' : null]])
  },
  clear(workbook, draw) {
    const row = draw(4)
    getSheet(workbook, draw).controller.clearRangeData(new SheetRange(row, 0, row + 1, draw(4)))
  },
  comment(workbook, draw) {
    const { sheetId } = getSheet(workbook, draw)
    const place = { sheetId, row: draw(4), col: draw(4), cellText: '' }
    workbook.getController().commentController.createComment(1, place)
  },
  link(workbook, draw) {
    const { controller } = getSheet(workbook, draw)
    const id = `link${draw(1_000_000)}`
    const location = `${draw(2) ? 'One' : 'Two'}!B${1 + draw(4)}`
    controller.addInternalLink({ id, row: draw(4), col: draw(4), display: '', location })
  },
  protect(workbook, draw) {
    const { sheetId } = getSheet(workbook, draw)
    const blocks = ['B2', '3:5', 'A:B']
    const type = draw(2) ? 'range' : 'worksheet'
    const range = type === 'range' ? blocks[draw(3)]! : blocks
    const rule = { type, range, sheetId, creator: 1, acl: null, description: '' }
    workbook.getController().ruleController.create({ ...rule, ruleId: `rule${draw(1_000_000)}` })
  },
  rename(workbook, draw) {
    const { sheetId } = getSheet(workbook, draw)
    workbook.getController().renameWorksheet(sheetId, `Sheet ${draw(1_000_000)}`)
  },
  toggleSheet(workbook, draw) {
    const { sheetId } = getSheet(workbook, draw)
    workbook.getController().setWorksheetHidden(sheetId, !workbook.isSheetHidden(sheetId))
  },
  deleteSheet(workbook, draw) {
    workbook.getController().deleteWorksheet(getSheet(workbook, draw).sheetId)
  },
  reorder(workbook) {
    workbook.getController().reorderWorksheet(workbook.getOrder().reverse())
  },
  changeName(workbook, draw) {
    const { nameController } = workbook.getController()
    nameController.modify('total', { name: 'total', value: `SUM(One!$A$1:$B$${1 + draw(9)})` })
  },
}

it.each(Array.from({ length: 20 }, (_, at) => at + 1))(
  'undoes whatever a controller has done, round %i',
  seed => {
    const draw = createDraw(seed)
    const workbook = createWorkbook(
      { One: createFullSheet('Two'), Two: createFullSheet('One'), Three: createFullSheet('Two') },
      { plugins: [FormulaPlugin] },
    )
    workbook.setCommentStore(new SheetCommentStore())
    workbook.getNameManager().set('total', 'SUM(One!$B$2:$C$4)')
    for (const sheet of workbook.listSheets()) workbook.getController().recalcUnknownRefs(sheet)
    const accumulator = new ActionAccumulator(workbook)
    const executor = new CommandExecutor(workbook)
    const names = Object.keys(commands)
    const history = Array.from({ length: 25 }, () => {
      const name = names[draw(names.length)]!
      const before = saveSorted(workbook)
      const action = accumulator.accumulate(() => commands[name]!(workbook, draw))
      return { name, before, action }
    })
    for (const { name, before, action } of history.reverse()) {
      if (action) executor.process(action.getUndoCommand())
      expect(saveSorted(workbook), `before ${name}`).toEqual(before)
    }
  },
)
