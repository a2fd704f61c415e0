import { expect, it } from 'vitest'
import { createDraw, type Draw } from '#common/testing/seeded-draw.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { WorkbookAction } from '../action/workbook-action.ts'
import { fullSheetSize, openFullWorkbook, saveAll } from '../testing/full-workbook.ts'

/** Within the columns that are left after some were removed */
function drawRange(draw: Draw): SheetRange {
  const lastOfSheet = fullSheetSize.cols - 4
  const [row, col] = [draw(10), draw(lastOfSheet + 1)]
  const lastCol = Math.min(col + draw(3), lastOfSheet)
  return new SheetRange(row, col, row + draw(3), lastCol)
}

const texts = ['=SUM(A1:B4)', '=C3+$D$2', '=Two!B2', 'text', 5, null]
const values = [
  ['10', '20', '30'],
  ['11', '21'],
  ['32', '42', '52'],
]

type Edit = (action: WorkbookAction, id: string, draw: Draw) => Promise<unknown>

const moveRows: Edit = (action, id, draw) =>
  action.moveRow(id, draw(5), 1 + draw(3), 1 + draw(3), draw(2) === 0)
const moveCols: Edit = (action, id, draw) =>
  action.moveCol(id, draw(5), 1 + draw(3), 1 + draw(3), draw(2) === 0)

/** Moves come more often: there are two directions, and much that has to follow. */
const edits: readonly Edit[] = [
  moveRows,
  moveRows,
  moveCols,
  moveCols,
  (action, id, draw) => action.setValues(id, [[draw(10), draw(6), texts[draw(texts.length)]]]),
  (action, id, draw) => action.removeRanges(id, drawRange(draw)),
  (action, id, draw) => action.setStyleMeta(id, drawRange(draw), 'Font', 'bold', true),
  (action, id, draw) => action.mergeCells(id, drawRange(draw)),
  (action, id, draw) => action.unmergeCells(id, drawRange(draw)),
  (action, id, draw) => {
    const index = draw(10)
    return action.applyInsertRowCol(id, 'insert_row', index, 1 + draw(2), index - draw(2))
  },
  (action, id, draw) => {
    const index = draw(9)
    return action.applyInsertRowCol(id, 'insert_col', index, 1 + draw(2), index - draw(2))
  },
  (action, id, draw) => action.removeRowColByRanges(id, 'remove_row', drawRange(draw)),
  (action, id, draw) => action.removeRowColByRanges(id, 'remove_col', drawRange(draw)),
  (action, id, draw) => action.insertCells(id, drawRange(draw), draw(2) ? 'down' : 'right'),
  (action, id, draw) => action.removeCells(id, drawRange(draw), draw(2) ? 'up' : 'left'),
  (action, id, draw) => {
    const source = drawRange(draw)
    const [row, col] = [draw(4), draw(4)]
    const last = [row + source.getHeight() - 1, col + source.getWidth() - 1] as const
    const target = new SheetRange(row, col, ...last)
    return action.moveRange(id, source, draw(2) ? 'sh_1' : 'sh_2', target)
  },
  (action, id, draw) => {
    const range = drawRange(draw)
    return action.sort(id, range, [{ col: range.from.col, descending: draw(2) === 0 }])
  },
  (action, id, draw) => action.hideRows(id, drawRange(draw)),
  (action, id, draw) => action.createFilter(id, drawRange(draw)),
  async (action, id, draw) => {
    const filter = await action.dataBridge.getActiveFilterData(id)
    const value = values[draw(values.length)]!
    return action.setFilter(id, filter?.id ?? '', draw(3), { type: 'value', value })
  },
  async (action, id) =>
    action.disableFilter(id, (await action.dataBridge.getActiveFilterData(id))?.id ?? ''),
  (action, id, draw) => action.removeValidation(id, drawRange(draw)),
  (action, id) => action.renameSheet(id, 'Plan'),
]

/** Among them those with a rule near the sheet's edge, and with rows and columns removed crosswise */
const seeds = [...Array(40).keys(), 76, 219, 360, 793, 850, 873, 993, 1077, 1551, 1731, 1832]

it.each(seeds)('comes back to the same workbook from random edits, table %i', async seed => {
  const draw = createDraw(seed)
  const { workbook, dataBridge, action, doneActions } = await openFullWorkbook()
  const id = draw(4) === 0 ? 'sh_2' : 'sh_1'
  const states: unknown[] = [saveAll(workbook)]
  for (let tries = 0; tries < 12 && states.length <= 5; tries++) {
    const edit = edits[draw(edits.length)]!
    const count = doneActions.length
    // Many are refused, and say so by what they throw.
    await edit(action, id, draw).catch((refusal: unknown) => {
      if (refusal instanceof Error) throw refusal
    })
    if (doneActions.length > count) states.push(saveAll(workbook))
    else expect(saveAll(workbook)).toEqual(states.at(-1))
  }
  expect(doneActions.length).toBeGreaterThan(0)
  for (const [at, done] of [...doneActions.entries()].reverse()) {
    await dataBridge.execCommand(done.getUndoCommand())
    expect(saveAll(workbook)).toEqual(states[at])
  }
})
