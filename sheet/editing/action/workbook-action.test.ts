/*
 * Runs edits on a small workbook and compares its cells, its history and its saved state with what
 * should come out. `createAction` gives a test its own workbook, history and mocked interface. A
 * large table of edits goes through one test that does the last step, undoes it and redoes it,
 * comparing whole snapshots. The tests after it follow single rules with numbers: rows that a
 * filter hides, merged cells, formulas that go along with their cells, room for new lines, and
 * refusals. Where `fail` is reached, `WorkbookAction` throws a plain object, while
 * `ViewerWorkbookAction` answers false.
 */
import { expect, it, vi } from 'vitest'
import { asComputing } from '../../formula/computing.ts'
import { Message } from '../../model/workbook/message.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { CommandRecord } from '../commands/command-map.ts'
import { createBridge, save } from '../testing/editable-workbook.ts'
import type { Action } from '../undo/action.ts'
import type { Transport } from './action-options.ts'
import type { EditingUIBridge } from './edit-context.ts'
import type { ValidationSettings } from './validation-settings.ts'
import { ViewerWorkbookAction } from './viewer-workbook-action.ts'
import { WorkbookAction } from './workbook-action.ts'

const id = 'sh_1'
/**
 * Corners are row, column, row, column, counted from 0 with both ends included, so `block` is
 * B2:C3. The sheet is 8 by 8 at first, and a cell holds ten times its row plus its column: row 5,
 * column 5 has 55. Most expected numbers below come from that.
 */
const range = (...corners: [number, number, number, number]) => new SheetRange(...corners)
const block = range(1, 1, 2, 2)

/**
 * Without a transport the commands run straight on the bridge, and without a grid no selection is
 * recorded until a test calls `bindHot`. `answers` is spread last, so a test can replace a reply
 * of the interface, such as the user or the confirmation.
 */
function createAction(answers: Partial<EditingUIBridge> = {}) {
  const dataBridge = createBridge()
  const workbook = dataBridge.getWorkbook()
  const doneActions: Action[] = []
  const uiBridge = {
    getUserInfo: () => ({ uid: 1, gids: [], canOrganize: true }),
    onAlert: vi.fn(async () => {}),
    onConfirm: vi.fn(async () => true),
    onMessage: vi.fn(),
    onActionDone: vi.fn(),
    ...answers,
  } as unknown as EditingUIBridge
  // The history is a plain array that `done` pushes to. Tests can therefore count the steps, empty
  // it, or take an action out and run its undo command themselves.
  const undoRedo = { doneActions, done: (action: Action) => doneActions.push(action) }
  const action = new WorkbookAction({ dataBridge, uiBridge, undoRedo })
  // Gives a reader for one sheet. Cells without a value come out as null, whether the sheet says
  // null or undefined, so that expected lists can be written in one way.
  const read = (sheetId = id) => {
    const sheet = workbook.getSheetById(sheetId)!
    return (row: number, col: number) => sheet.getDataAtCell(row, col) ?? null
  }
  return { action, dataBridge, workbook, doneActions, undoRedo, uiBridge, read }
}

type Edit = (action: WorkbookAction) => Promise<unknown>

const cell = range(1, 1, 1, 1)
/**
 * Columns 0 to 7 are the full width of the sheet, so a style for this range goes to the rows as
 * such and not to 16 cells. `everything` is as wide and as high as the sheet. Both stop being
 * whole once a test adds lines.
 */
const rows = range(1, 0, 2, 7)
const everything = range(0, 0, 7, 7)
const table = range(0, 0, 4, 2)
const line = '1 solid 000000'
const position = { type: 0, top: 1, left: 2, width: 30, height: 40 } as const
const number = { type: 'decimal', operator: 'greaterThan', f1: 3 } as const
const rule = { type: 'range', range: 'B2', sheetId: id, creator: 1, acl: null, description: '' }
/**
 * The format covers A1:B3, which contains the cell B2 that `rule` protects and shares two cells
 * with `block`. Edits on either of them thus have to deal with the format, too.
 */
const format = { id: 'c', type: 'cellIs', operator: 'greaterThan', f1: '3', ranges: 'A1:B3' }
/**
 * A filter names values as texts, though the cells hold numbers: '10' stands for A2.
 */
const condition = { type: 'value', value: ['10'] } as const

const bold: Edit = action => action.setStyleMeta(id, [block], 'Font', 'bold', true)
const merge: Edit = action => action.mergeCells(id, [block])
const group: Edit = action => action.group(id, 'row', block)
const filter: Edit = action => action.createFilter(id, table)
const view: Edit = action => action.createFilterView(id, 'v', table, 'Mine')
const link: Edit = action => action.applyLink(id, 1, 1, 'Example', 'example.com')
const note: Edit = action => action.applyNote(id, cell, 'note')
const validate: Edit = action => action.createValidation(id, number, [block])
const addFormat: Edit = action => action.addCf(id, format)
const image: Edit = action => action.insertImage(id, 'i', position)
const chart: Edit = action => action.insertChart(id, 'i', position, { displayRange: 'A1:B2' })
const define: Edit = action => action.createDefinedName('total', 'One!$A$1')
const protect: Edit = action => action.createRule(rule)

/**
 * Each step is awaited before the next begins, because it builds on what the one before left in
 * the workbook. They share one action, so their records enter the same history.
 */
const inTurn =
  (...steps: readonly Edit[]): Edit =>
  async action => {
    for (const step of steps) await step(action)
  }
const fold = inTurn(group, action => action.collapseGroup(id, 'row', 1, 1))
const comment: Edit = action =>
  action.createComment(1, { sheetId: id, row: 1, col: 1, text: 'Why?' })
/**
 * This image hangs on two cells, from B2 to C3, where `image` has a place and a size in numbers.
 * It has an id of its own, so that both can be on a sheet together.
 */
const anchor = { row: 1, col: 1, rowOffset: 2, colOffset: 3 }
const anchored: Edit = action =>
  action.insertImage(id, 'k', { type: 2, from: anchor, to: { ...anchor, row: 2, col: 2 } })
/**
 * Hangs a note, a link, a validation, a format, a comment and an image on cells in or around
 * `block`, but merges nothing. The edit that tests merging needs them on cells that are still
 * single; `decorate` is for edits that should meet a merged cell as well.
 */
const dress = inTurn(note, link, validate, addFormat, comment, anchored)
const decorate = inTurn(merge, dress)

/**
 * `createFilter` is given no id, so the id has to be looked up once the filter exists. It must be
 * asked for when the step runs: at the time the table is written there is no workbook yet.
 */
const findFilter = async ({ dataBridge }: WorkbookAction) =>
  (await dataBridge.getActiveFilterData(id))!.id
const setFilter: Edit = async action => action.setFilter(id, await findFilter(action), 0, condition)
/**
 * Takes the first rule of the store, which is the right one as long as a test has made a single
 * rule. Before `protect` has run there is none, and this throws.
 */
const findRule = ({ dataBridge }: WorkbookAction) =>
  dataBridge.getWorkbook().getRuleStore().list()[0]!.id

/** The last of each is undone; those before it prepare it. */
const edits: Record<string, readonly [...prepare: Edit[], edit: Edit]> = {
  'values entered': [action => action.setValues(id, [[0, 0, 'new']])],
  'a linked cell emptied': [link, action => action.setValues(id, [[1, 1, null]])],
  'a style set': [bold],
  'a style set for whole rows': [
    bold,
    action => action.setStyleMeta(id, [rows], 'Font', 'italic', true),
  ],
  'a style set for the whole sheet': [
    bold,
    action => action.setStyleMeta(id, [everything], 'Font', 'bold', null),
  ],
  'a number format set': [action => action.setFormat(id, [block], '0.00')],
  'a date filled in': [action => action.fillDatetime(id, 45_000, [block], 'yyyy-mm-dd')],
  'looks cleared': [bold, action => action.clearFormat(id, [block])],
  'borders drawn': [action => action.setBorder(id, [block], 'outer_all', line)],
  'all borders of rows drawn': [action => action.setAllBorder(id, [rows], line)],
  'borders removed': [
    action => action.setAllBorder(id, [block], line),
    action => action.removeBorder(id, [block]),
  ],
  'cells merged': [merge],
  'cells merged with all that hangs on them': [dress, merge],
  'cells unmerged': [merge, action => action.unmergeCells(id, [block])],
  'rows frozen': [action => action.fixRow(id, 2)],
  'columns frozen': [action => action.fixCol(id, 2)],
  'rows hidden': [action => action.hideRows(id, [block])],
  'columns hidden around a hidden one': [
    action => action.hideCols(id, [cell]),
    action => action.hideCols(id, [range(0, 0, 0, 2)]),
  ],
  'rows shown': [
    action => action.hideRows(id, [block]),
    action => action.showRows(id, [everything]),
  ],
  'columns grouped': [action => action.group(id, 'col', block)],
  'rows ungrouped': [group, action => action.ungroup(id, 'row', block)],
  'a group folded': [group, action => action.collapseGroup(id, 'row', 1, 1)],
  'a group unfolded': [fold, action => action.expandGroup(id, 'row', 1, 1)],
  'all groups folded': [group, action => action.collapseAllGroup(id, 'row')],
  'all groups unfolded': [fold, action => action.expandAllGroup(id, 'row')],
  'a folded group removed': [fold, action => action.removeGroup(id, 'row', 1, 1)],
  'all groups removed': [fold, action => action.removeAllGroup(id, 'row')],
  'rows resized': [action => action.resizeRows(id, [block], 60)],
  'columns resized': [action => action.resizeCols(id, [block], [[30, 50]])],
  'a filter made': [filter],
  'a filter set': [filter, setFilter],
  'a filter taken off': [
    inTurn(filter, setFilter),
    async action => action.disableFilter(id, await findFilter(action)),
  ],
  'a view made': [view],
  'a private view made': [
    action => action.createPrivateFilterView(id, [0, 0, 4, 2], 'Mine', [condition]),
  ],
  'a view renamed': [view, action => action.updateFilterViewName(id, 'v', 'Yours')],
  'a view widened': [view, action => action.updateFilterViewRange(id, 'v', everything)],
  'a view taken off': [view, action => action.disableFilter(id, 'v')],
  'a link made': [link],
  'a link changed': [link, action => action.applyLink(id, 1, 1, 'Example', 'example.org')],
  'a link within the workbook made': [
    action => action.applyInternalLink(id, 1, 1, 'Two', { sheetId: 'sh_2', range: 'A1' }),
  ],
  'a link removed': [link, action => action.removeLink(id, [block])],
  'a note written': [note],
  'a note removed': [note, action => action.removeNote(id, [block])],
  'rows sorted': [action => action.sort(id, range(0, 0, 4, 3), [{ col: 0, descending: true }])],
  'rows sorted with all that hangs on them': [
    dress,
    action => action.sort(id, range(0, 0, 4, 3), [{ col: 0, descending: true }]),
  ],
  'duplicates removed': [
    action => action.setValues(id, [[1, 0, 0]]),
    action => action.removeDuplicates(range(0, 0, 4, 0), [true]),
  ],
  'a validation made': [validate],
  'a validation removed': [validate, action => action.removeValidation(id, [block])],
  'a conditional format added': [addFormat],
  'a conditional format changed': [
    addFormat,
    action => action.updateCf(id, 'c', { ...format, f1: '5' }),
  ],
  'a conditional format moved': [addFormat, action => action.updateCfRanges(id, 'c', ['A1'])],
  'conditional formats reordered': [
    inTurn(addFormat, action => action.addCf(id, { ...format, id: 'd' })),
    action => action.reorderCf(id, 'c', 1),
  ],
  'a conditional format removed': [addFormat, action => action.removeCf(id, 'c')],
  'rows inserted': [decorate, action => action.applyInsertRowCol(id, 'insert_row', 1, 2, 0)],
  'columns removed': [action => action.removeRowColByRanges(id, 'remove_col', [block])],
  'rows removed with all that hangs on them': [
    decorate,
    action => action.removeRowColByRanges(id, 'remove_row', [block]),
  ],
  'a row inserted above cells whose rule reads the row before them': [
    action => action.addCf(id, { type: 'expression', id: 'r', f1: '=F2>5', ranges: 'F3:F8' }),
    action => action.applyInsertRowCol(id, 'insert_row', 2, 1, 1),
  ],
  'a row moved out of what formulas, rules and charts read': [
    inTurn(
      action => action.setValues(id, [[7, 7, '=SUM(A1:A3)']]),
      action => action.setValues('sh_2', [[0, 0, '=SUM(One!A1:A3)']]),
      action => action.addCf(id, { ...format, f1: '=SUM($A$1:$A$3)' }),
      action => action.insertChart(id, 'i', position, { displayRange: 'A1:B3' }),
    ),
    action => action.moveRow(id, 0, 1, 2, false),
  ],
  'a row moved as far as the sheet goes': [action => action.moveRow(id, 5, 1, 9, false)],
  'a validation taken off a cell that its formula can no longer read from': [
    inTurn(
      action => action.createValidation(id, { ...number, f1: '=A1' }, [range(3, 1, 5, 1)]),
      action => action.moveRow(id, 1, 2, 1, true),
    ),
    action => action.removeValidation(id, range(1, 1, 1, 1)),
  ],
  'rows moved': [action => action.moveRow(id, 1, 2, 2, false)],
  'columns moved': [decorate, action => action.moveCol(id, 1, 2, 2, false)],
  'cells inserted': [action => action.insertCells(id, [block], 'down')],
  'cells inserted at two places': [
    action => action.insertCells(id, [range(1, 1, 2, 1), range(5, 1, 5, 1)], 'down'),
  ],
  'cells removed': [action => action.removeCells(id, [block], 'left')],
  'cells removed with all that hangs on them': [
    decorate,
    action => action.removeCells(id, [block], 'up'),
  ],
  'a range moved': [action => action.moveRange(id, block, id, range(4, 4, 5, 5))],
  'a range moved with all that hangs on it': [
    decorate,
    action => action.moveRange(id, block, id, range(4, 4, 5, 5)),
  ],
  'a range moved to another sheet': [
    action => action.moveRange(id, block, 'sh_2', range(4, 4, 5, 5)),
  ],
  'a block pasted': [
    decorate,
    async action => {
      // The copied block is read within the edit, after `decorate` has run. E5:F6 shares no cell
      // with `block`, so the paste doesn't write over its own source.
      const plugin = action.dataBridge.getWorkbook().getSheetById(id)!.getPlugin('orliAutofill')!
      const copied = plugin.getAutofillData(range(4, 4, 5, 5), () => false, 'paste')
      await action.pasteRange(id, block, copied)
    },
  ],
  'a series filled': [
    action =>
      action.autofill(id, { row: 2, col: 0 }, { row: 6, col: 0 }, range(0, 0, 0, 0), 'down'),
  ],
  'cells emptied': [action => action.removeRanges(id, [block])],
  'texts split': [
    action => action.setValues(id, [[0, 4, 'a,b']]),
    action => action.splitTextOfRange(range(0, 4, 1, 4)),
  ],
  'an image inserted': [image],
  'an image resized': [image, action => action.resizeImage(id, 'i', { ...position, top: 9 })],
  'an image replaced': [image, action => action.replaceImage(id, 'i', 'j', position)],
  'an image removed': [image, action => action.removeImage(id, 'i')],
  'a chart inserted': [chart],
  'a chart resized': [chart, action => action.resizeChart(id, 'i', { ...position, top: 9 })],
  'a chart adjusted': [chart, action => action.adjustChart(id, 'i', { displayRange: 'A1:C2' })],
  'a chart set to other cells': [
    chart,
    action => action.setChartConfig(id, 'i', 'applyDisplayRange', ['A1:C2']),
  ],
  'a chart removed': [chart, action => action.removeChart(id, 'i')],
  'a chart turned into an image': [chart, action => action.convertChartToImage(id, 'i', 'j')],
  'a sheet turned round': [action => action.setSheetRtl(id, true)],
  'a sheet renamed': [action => action.renameSheet(id, 'Plan')],
  'a sheet hidden': [action => action.setSheetHidden(id, true)],
  'a sheet coloured': [action => action.setSheetColor(id, 'FF0000')],
  'sheets reordered': [action => action.reorderSheet(['sh_2', id])],
  'a sheet removed': [action => action.removeSheet('sh_2')],
  'a name defined': [define],
  'a name changed': [
    define,
    action => action.modifyDefinedName('total', { name: 'sum', value: '=One!$A$2' }),
  ],
  'a name removed': [define, action => action.removeDefinedName('total')],
  'cells protected': [protect],
  'protection changed': [
    protect,
    action => action.updateRule(findRule(action), { description: 'Mine' }),
  ],
  'protection taken off': [protect, action => action.deleteRule(findRule(action))],
  'a comment made': [comment],
}

// The steps before the last one only set the scene. For 'a link changed' the link is made first,
// and just the change to it is undone and redone.
it.each(Object.entries(edits))('is one step to undo and redo: %s', async (_, steps) => {
  const { action, dataBridge, workbook, doneActions } = createAction()
  await inTurn(...steps.slice(0, -1))(action)
  // The history is emptied in place, since the action holds this same array through `done`. What
  // is counted below then belongs to the last step alone.
  doneActions.length = 0
  const before = save(workbook)
  await steps.at(-1)!(action)
  const after = save(workbook)
  // An edit that did nothing would pass the comparisons after undo and redo, so it has to be shown
  // first that the state differs.
  expect(after).not.toEqual(before)
  // One entry means that one undo takes back the whole edit, however many records it was made of.
  expect(doneActions).toHaveLength(1)
  // The command goes to the bridge and not to the action, so the undo itself adds nothing to the
  // history and entry 0 stays the edit.
  await dataBridge.execCommand(doneActions[0]!.getUndoCommand())
  expect(save(workbook)).toEqual(before)
  // The redo starts from the undone state and must lead to the same snapshot as the edit did,
  // including what hangs on the cells.
  await dataBridge.execCommand(doneActions[0]!.getRedoCommand())
  expect(save(workbook)).toEqual(after)
})

// `decorate` has filled B2:C3 with a merge, a link, a validation and a note. Moving E5:F6 there
// must clear them away, although the cells that come bring none of these with them.
it('leaves nothing of the cells that others take the place of', async () => {
  const { action, workbook } = createAction()
  await decorate(action)
  await action.moveRange(id, range(4, 4, 5, 5), id, block)
  const sheet = workbook.getSheetById(id)!
  const { mergeCells, hyperlinks, validation, notes } = JSON.parse(
    workbook.getWorksheetSnapshotSync(sheet),
  )
  // A snapshot may lack the lists of links and notes, which counts as empty here. The list of
  // merged cells has to be there.
  expect([mergeCells, hyperlinks ?? [], notes ?? []]).toEqual([[], [], []])
  // The validation is still listed after the move, so it isn't enough to count entries: its ranges
  // are compared as text.
  expect(Object.values<{ ranges: unknown }>(validation).map(one => String(one.ranges))).toEqual([
    '',
  ])
  // The move goes three rows up and three columns to the left, so 55 from row 5, column 5 lands in
  // row 2, column 2.
  expect(sheet.getDataAtCell(2, 2)).toBe(55)
})

// F6 holds 55 and has borders on its four sides. Pasted over the merged B2:C3, the value goes to
// the top left cell, the other cells stay empty and the merge survives.
it('pastes over a merged cell what a single one holds, as often as wanted', async () => {
  const { action, dataBridge, workbook, read } = createAction()
  await action.setAllBorder(id, [range(5, 5, 5, 5)], line)
  await merge(action)
  const { from, to } = range(5, 5, 5, 5)
  const parts = ['data', 'format'] as const
  const copied = await dataBridge.getAutofillObject(id, from, to, parts, undefined, false, 'copy')
  await action.pasteRange(id, block, copied!)
  // The same copied object is pasted a second time, at H1. If the first paste changed it, the
  // value or the borders would be missing here.
  await action.pasteRange(id, range(0, 7, 0, 7), copied!)
  expect([read()(1, 1), read()(1, 2), read()(2, 2), read()(0, 7)]).toEqual([55, null, null, 55])
  const sheet = workbook.getSheetById(id)!
  expect(await action.isMerged(id, block)).toBe(true)
  expect(sheet.getCellStyle(0, 7)?.getBorder().b?.every(Boolean)).toBe(true)
})

// In the first case B1:B6 goes while only two cells follow, so nothing is left of B2:B4. In the
// second B2:B5 goes, and of B1:B5 just B1 remains. In the third one cell comes in at B2 and one at
// B5: both lie above B8, which ends up two rows lower, in a row that the sheet didn't have.
it.each<[string, string, Edit, string]>([
  [
    'more cells are removed than follow',
    '=SUM(B2:B4)',
    action => action.removeCells(id, [range(0, 1, 5, 1)], 'up'),
    '=SUM(#REF!)',
  ],
  [
    'the gap takes its end',
    '=SUM(B1:B5)',
    action => action.removeCells(id, [range(1, 1, 4, 1)], 'up'),
    '=SUM(B1:B1)',
  ],
  [
    'cells are inserted at two places, and push its own beyond the end',
    '=B8',
    action => action.insertCells(id, [range(1, 1, 1, 1), range(4, 1, 4, 1)], 'down'),
    '=B10',
  ],
])('keeps a formula right where %s', async (_, formula, edit, expected) => {
  const { action, read } = createAction()
  // The formula stands in G1, outside column B, so it stays where it is while the cells that it
  // reads move.
  await action.setValues(id, [[0, 6, formula]])
  await edit(action)
  expect(read()(0, 6)).toBe(expected)
})

// The filter covers B1:B4. Without B2 and B3 it has two rows, 0 to 1, and the undo must bring back
// its end at row 3.
it('leaves a filter the rows that it has when cells of it go, and gives them back', async () => {
  const { action, dataBridge, doneActions } = createAction()
  await action.createFilter(id, range(0, 1, 3, 1))
  // The range is fetched anew at each call, since the edit and its undo both change it.
  const readRange = async () => (await dataBridge.getActiveFilterData(id))!.range
  await action.removeCells(id, [range(1, 1, 2, 1)], 'up')
  expect(await readRange()).toEqual([0, 1, 1, 1])
  await dataBridge.execCommand(doneActions.at(-1)!.getUndoCommand())
  expect(await readRange()).toEqual([0, 1, 3, 1])
})

// The fifth cell of column B holds 41. After a cell is pushed in at B3, the former fourth, 31, is
// the fifth. The formula's text needs no change for that, because B:B is still the whole column,
// so it has to learn in another way that its result is out of date.
it('tells formulas that read a whole column of cells that were pushed down in it', async () => {
  const { action, workbook } = createAction()
  await action.setValues(id, [[0, 6, '=INDEX(B:B,5)']])
  const read = () => workbook.getSheetById(id)!.getCellFormulaValue(0, 6)
  expect(read()).toBe(41)
  await action.insertCells(id, range(2, 1, 2, 1), 'down')
  expect(read()).toBe(31)
})

// The formula goes to row 8, one beyond the sheet's end, and fills rows 8 and 9. Two rows inserted
// near the top bring it to row 10, so its results 1 and 2 are expected in rows 10 and 11.
it('fills the cells below a formula also after rows came above it', async () => {
  const { action, workbook } = createAction()
  await action.setValues(id, [[8, 7, '=SEQUENCE(2)']])
  const sheet = workbook.getSheetById(id)!
  const show = async () => {
    // What the first reading gives is dropped. The texts that count are read after the
    // asynchronous calculator has finished.
    for (const row of [10, 11]) sheet.getCellTextDesc(row, 7)
    await asComputing(workbook).getAsyncCalculator().start()
    return [10, 11].map(row => sheet.getCellTextDesc(row, 7)?.v)
  }
  // Calculating once before the insertion makes sure that the second run meets a workbook that
  // already has results for the old places.
  await show()
  await action.applyInsertRowCol(id, 'insert_row', 1, 2, 1)
  expect(await show()).toEqual(['1', '2'])
})

// Rows 1 and 2 hold the whole merged cell A2:A3 and may go together. The next move meets just a
// part of it and is refused. In the last one row 4 stands right above row 5, the header of the
// filter.
it('moves rows past a whole merged cell, but past no part of one, and no header of a filter', async () => {
  const { action } = createAction()
  await action.mergeCells(id, range(1, 0, 2, 0))
  expect(await action.moveRow(id, 1, 2, 1, true)).toBe(true)
  const cut = action.moveRow(id, 3, 1, 1, true)
  await expect(cut).rejects.toEqual({ message: Message.MOVE_MERGE_CELL })
  await action.createFilter(id, range(5, 0, 7, 1))
  const header = action.moveRow(id, 4, 1, 1, true)
  await expect(header).rejects.toEqual({ message: Message.MOVE_FIRST_FILTER })
})

// The colour belongs to column F as such, and F3:F4 is emptied before the sort. Rows change places
// in it, and none may end up with a look that hides the column's colour.
it('sorts the cells of a coloured column without leaving white ones', async () => {
  const { action, workbook } = createAction()
  const column = range(0, 5, 7, 5)
  await action.setStyleMeta(id, column, 'Fill', 'bg', 'FF0000')
  await action.removeRanges(id, range(2, 5, 3, 5))
  await action.sort(id, column, [{ col: 5, descending: true }])
  const sheet = workbook.getSheetById(id)!
  // The computed style is asked for, because a colour that a whole column has needn't be stored
  // with its cells.
  const fills = column.listRows().map(row => sheet.getComputedCellStyle(row, 5).getFill().bg)
  expect(new Set(fills)).toEqual(new Set(['FF0000']))
})

// The transport plays the server. `createSheet` sends no title of its own, so the default 'Sheet3'
// is the name that the server chose.
it('makes sheets that the server names, and copies of them', async () => {
  const { dataBridge, workbook, uiBridge, doneActions, undoRedo } = createAction()
  // Ordinary commands pass through here as well as requests to the server. They come without a
  // callback, and a task may even have no action, hence the optional calls. The answer uses the
  // request's `cmd` as the id of the new sheet, which is what `createSheet` then gives back.
  const reserveLocalCommand: Transport['reserveLocalCommand'] = async task => {
    const { action, callback } = await task()
    const request = action?.toData() as CommandRecord<'worksheet.create'> | undefined
    const { cmd, pos, title = 'Sheet3' } = request ?? {}
    callback?.(null, true, { id: cmd, pos, title })
    return action
  }
  const transport = { reserveLocalCommand }
  const action = new WorkbookAction({ dataBridge, uiBridge, undoRedo, transport })
  expect(await action.createSheet('Sheet')).toBe('worksheet.create')
  expect(await action.dupSheet(id, 1, 'Copy')).toBe(id)
  const names = () => workbook.listSheets().map(sheet => sheet.getName())
  expect(names()).toEqual(['One', 'Copy', 'Two', 'Sheet3'])
  // The steps are undone from the latest to the first, as a user would do it. `toReversed` makes a
  // copy, so the history itself keeps its order.
  for (const done of doneActions.toReversed()) await dataBridge.execCommand(done.getUndoCommand())
  expect(names()).toEqual(['One', 'Two'])
})

// Without a transport `demand` refuses and gives no reason, so the plain action throws an empty
// object. The viewer turns the same refusal into false.
it('refuses new sheets where no server can name them', async () => {
  const { action, dataBridge, uiBridge } = createAction()
  await expect(action.createSheet('Sheet')).rejects.toEqual({})
  const viewer = new ViewerWorkbookAction({ dataBridge, uiBridge })
  expect(await viewer.dupSheet(id, 1, 'Copy')).toBe(false)
})

// The user has id 2, and B2 is protected for user 1 alone. The new range F1:F3 isn't protected,
// but the old one, A1:B3, contains B2, so the place that a format leaves counts, too. The format
// has to be added before the rule, while B2 is still free.
it('moves no conditional format away from protected cells', async () => {
  const { action } = createAction({ getUserInfo: () => ({ uid: 2, gids: [], canOrganize: false }) })
  await addFormat(action)
  await action.createRule({ ...rule, acl: { uids: [1], gids: [] } } as never)
  const moved = action.updateCf(id, 'c', { ...format, ranges: 'F1:F3' })
  await expect(moved).rejects.toEqual({})
})

// The viewer asks for the user before it runs the edit. The error thrown there is caught and
// becomes false, so the caller sees no rejection.
it('answers false in a viewer, which can name nobody', async () => {
  const getUserInfo = () => {
    throw new Error('unsupported')
  }
  const { dataBridge, uiBridge } = createAction({ getUserInfo })
  const viewer = new ViewerWorkbookAction({ dataBridge, uiBridge })
  expect(await viewer.resizeCols(id, [block], 60)).toBe(false)
})

// The rows change places, so A1 becomes 10. The formula from F2 goes one row up and reads A1
// instead of A2, the other goes down and reads A2: the texts look unchanged though both have
// moved. Then A1 goes to H8 of the second sheet, and the formula in F1 follows it there.
it('sorts formulas along with their rows, and moves references with the cells', async () => {
  const { action, read } = createAction()
  await action.setValues(id, [
    [0, 5, '=A1*2'],
    [1, 5, '=A2*2'],
  ])
  await action.sort(id, range(0, 0, 1, 5), [{ col: 0, descending: true }])
  expect([read()(0, 0), read()(0, 5), read()(1, 5)]).toEqual([10, '=A1*2', '=A2*2'])
  await action.moveRange(id, range(0, 0, 0, 0), 'sh_2', range(7, 7, 7, 7))
  expect([read()(0, 0), read('sh_2')(7, 7), read()(0, 5)]).toEqual([null, 10, '=Two!H8*2'])
})

it.each([
  ['numbers with equal steps', [5, 8], ['down', 11, 14, 17]],
  ['a numbered text', ['No 09'], ['down', 'No 10', 'No 11', 'No 12']],
  ['other things by turns', ['a', 'b'], ['down', 'a', 'b', 'a']],
  ['a formula by its distance', ['=B1'], ['down', '=B2', '=B3', '=B4']],
] as const)('continues %s', async (_, source, [direction, ...expected]) => {
  const { action, read } = createAction()
  await action.setValues(
    id,
    source.map((value, row) => [row, 0, value]),
  )
  // The source stands at the top of column A, and the three rows below it are filled. For 5 and 8
  // these are rows 2 to 4, which go on by 3: 11, 14, 17.
  const [from, to] = [source.length, source.length + 2]
  const filled = range(0, 0, source.length - 1, 0)
  await action.autofill(id, { row: from, col: 0 }, { row: to, col: 0 }, filled, direction)
  expect([from, from + 1, to].map(row => read()(row, 0))).toEqual(expected)
})

// The sheet has 8 columns, so the fill runs up to column 10 and needs 11 of them. `col` is fixed
// before the fill; after the undo `col - 2` is 8 again.
it('takes the lines back that a fill beyond the end of the sheet needed', async () => {
  const { action, dataBridge, doneActions, workbook } = createAction()
  const sheet = workbook.getSheetById(id)!
  const [row, col] = [0, sheet.countCols() + 2]
  await action.autofill(id, { row, col: 1 }, { row, col }, range(0, 0, 0, 0), 'right')
  expect(sheet.countCols()).toBe(col + 1)
  await dataBridge.execCommand(doneActions.pop()!.getUndoCommand())
  expect(sheet.countCols()).toBe(col - 2)
})

// A confirmation answered with no ends the move in a refusal without a message, and the saved
// state must be the same as before.
it('does nothing where the person says no, or merged cells stand in the way', async () => {
  const refusing = createAction({ onConfirm: async () => false })
  const before = save(refusing.workbook)
  const moved = refusing.action.moveRange(id, block, id, range(4, 4, 5, 5), true)
  await expect(moved).rejects.toEqual({})
  expect(save(refusing.workbook)).toEqual(before)

  const { action, uiBridge, doneActions } = createAction()
  // The merged cell takes rows 6 and 7, which are A7:A8 in the alert. Sorting rows 5 to 7 would
  // tear it apart, and freezing 7 rows would cut between its two.
  await action.mergeCells(id, [range(6, 0, 7, 0)])
  await expect(action.sort(id, range(5, 0, 7, 1), [{ col: 0 }])).rejects.toEqual({})
  expect(uiBridge.onAlert).toHaveBeenCalledWith(Message.SORT_MERGED, [['A7:A8'], []])
  await expect(action.applyLink(id, 0, 0, 'x', 'javascript://%0Aalert(1)')).rejects.toEqual({})
  await expect(action.fixRow(id, 7)).rejects.toEqual({ message: Message.FREEZE_MERGED })
  // The one entry is the merge. The three refused edits leave no trace in the history.
  expect(doneActions).toHaveLength(1)
})

// Writing values keeps the grid's selection, A1. A move brings its own selection instead, which is
// the place that the cells went to. `selectRanges` does nothing, since no undo is run here.
it('keeps with each edit what was selected before, or what an undo is to show', async () => {
  const { action, doneActions } = createAction()
  const selected = { ranges: [[0, 0, 0, 0] as const], activeIndex: 0 }
  action.bindHot({ serializeSelections: () => selected, selectRanges() {} })
  await action.setValues(id, [[0, 0, 'new']])
  await action.moveRange(id, block, id, range(4, 4, 5, 5))
  const moved = { ranges: [[4, 4, 5, 5]], activeIndex: 0 }
  expect(doneActions.map(done => done.getSelections())).toEqual([selected, moved])
})

// From A1 the search spreads over the data around it, which is the full sheet as long as every
// cell has a value. Once rows 1 to 7 are empty, the first row is left, and one row has nothing to
// be compared with.
it('looks for duplicates in the data around a cell, unless that is a single row', async () => {
  const { action } = createAction()
  const selected = { ranges: [[0, 0, 0, 0] as const], activeIndex: 0 }
  action.bindHot({ serializeSelections: () => selected, selectRanges() {} })
  expect(action.getRemoveDuplicatesRanges()).toEqual({ range: everything })
  await action.removeRanges(id, [range(1, 0, 7, 7)])
  const fail = vi.spyOn(action, 'fail')
  // The method answers at once and not by a promise, so the refusal shows in the missing result
  // and in the call of `fail`.
  expect(action.getRemoveDuplicatesRanges()).toBeUndefined()
  expect(fail).toHaveBeenCalledWith(Message.REMOVE_DUP_ONE_ROW)
})

// With F6:H8 emptied, H8 has no data next to it, and the range can't grow beyond one cell. The
// answer is that range and not false, so a caller must not take any truthy answer for a filter
// that was made. The single entry in the history is the emptying.
it('makes no filter for a single cell, and tells which one it was', async () => {
  const { action, doneActions } = createAction()
  await action.removeRanges(id, [range(5, 5, 7, 7)])
  const fail = vi.spyOn(action, 'fail')
  const corner = range(7, 7, 7, 7)
  expect(await action.createFilter(id, corner)).toEqual({ range: corner })
  expect(fail).toHaveBeenCalledWith(Message.FILTER_AT_LEAST_TWO)
  expect(doneActions).toHaveLength(1)
})

it.each([
  ['Mailto:a@b.com', 'Mailto:a@b.com'],
  ['example.com/?next=https://example.org', 'http://example.com/?next=https://example.org'],
])('completes the address %s only where it has no scheme', async (typed, location) => {
  const { action, workbook } = createAction()
  await action.applyLink(id, 0, 0, 'Link', typed)
  const link = workbook.getSheetById(id)!.getCellProperty(0, 0, 'link')
  expect(link?.toJSON().location).toBe(location)
})

// A1 is empty, so the first value of A1:B2 is the one in B1. It goes to A1 together with its
// number format. 'lost' in A2 and 11 in B2 have no place left, which is why the person is asked,
// and just once.
it('merges to the first value, asking before others are lost', async () => {
  const { action, workbook, uiBridge, read } = createAction()
  await action.setFormat(id, [range(0, 1, 0, 1)], 'yyyy')
  await action.setBorder(id, [range(0, 2, 0, 2)], 'left', line)
  await action.setValues(id, [
    [0, 0, null],
    [0, 1, 'kept'],
    [1, 0, 'lost'],
  ])
  await action.mergeCells(id, [range(0, 0, 1, 1)])
  expect(uiBridge.onConfirm).toHaveBeenCalledOnce()
  expect([read()(0, 0), read()(0, 1), read()(1, 0)]).toEqual(['kept', null, null])
  const lookOf = (row: number, col: number) => workbook.getSheetById(id)!.getCellStyle(row, col)
  expect(lookOf(0, 0)?.getNumberFormat().fc).toBe('yyyy')
  // C1 isn't merged, but its left border runs along the edge of the merged cell. It has to
  // survive.
  expect(lookOf(0, 2)?.getBorder().b?.[3]).toBeTruthy()
})

// The second 'a' and the second 'b' go, which makes 2 removed and 3 left; the empty row counts as
// neither. The rest moves up within the range and leaves empty cells at its end.
it('removes duplicates, and tells how many', async () => {
  const { action, uiBridge, read } = createAction()
  const texts = ['a', 'b', 'a', 'c', 'b', null]
  await action.setValues(
    id,
    texts.map((text, row) => [row, 0, text]),
  )
  await action.removeDuplicates(range(0, 0, 5, 0), [true])
  expect(uiBridge.onMessage).toHaveBeenCalledWith(Message.REMOVE_DUP_DONE, [2, 3])
  expect(texts.map((_, row) => read()(row, 0))).toEqual(['a', 'b', 'c', null, null, null])
})

// In column B the heading is merged over rows 0 and 1, so the data begins in row 2 for column A as
// well. The 'a' in row 1 is then part of the headings, and the one in row 2 has no duplicate.
it('compares no headings, though only one of them is as high as two rows', async () => {
  const { action } = createAction()
  await action.setValues(id, [
    [0, 0, 'Sum'],
    [1, 0, 'a'],
    [2, 0, 'a'],
  ])
  await action.mergeCells(id, [range(0, 1, 1, 1)])
  const result = action.getRemoveDuplicatesResult(range(0, 0, 2, 1), [true, false], true)
  expect(result).toMatchObject({ dataRange: range(2, 0, 2, 1), deletedCount: 0 })
})

// In the first text the field between two commas is empty, and 12% becomes the number 0.12. In the
// second, quotes keep the comma and the blank, a doubled quote stands for one, and the z behind
// the closing quote still belongs to the field. That row has two fields, so the 16 that stood in
// its third column is gone.
it('splits texts into columns, each field read as if it had been typed', async () => {
  const { action, read } = createAction()
  await action.setValues(id, [
    [0, 4, 'a,,12%'],
    [1, 4, '," x,""y"z'],
  ])
  await action.splitTextOfRange(range(0, 4, 1, 4))
  const rows = [0, 1].map(row => [4, 5, 6].map(col => read()(row, col)))
  expect(rows).toEqual([
    ['a', '', 0.12],
    ['', ' x,"yz', null],
  ])
})

// Row 100,000 would need more cells than the workbook may have, and the refusal leaves the sheet
// as it was. Row 10, column 9 needs 11 rows and 10 columns. The undo takes back the value and the
// added lines as one step.
it('makes the lines that values need, if there is room, and takes them back', async () => {
  const { action, workbook, dataBridge, doneActions, read } = createAction()
  const tooFar = action.setValues(id, [[100_000, 0, 1]])
  await expect(tooFar).rejects.toEqual({ message: Message.EXCEED_CELL_QUOTA })
  await action.setValues(id, [[10, 9, 1]])
  expect(read()(10, 9)).toBe(1)
  await dataBridge.execCommand(doneActions.at(-1)!.getUndoCommand())
  expect(workbook.getSheetDimension(id)).toEqual({ rowCount: 8, colCount: 8 })
})

// A comma at the end opens one more, empty field: 20 times 'a,' gives 21 columns, and 300 times
// gives 301, for which there is no room.
it('splits texts into as many columns as there is room for, and takes them back', async () => {
  const { action, workbook, dataBridge, doneActions } = createAction()
  await action.setValues(id, [[0, 0, 'a,'.repeat(300)]])
  const tooMany = action.splitTextOfRange(range(0, 0, 0, 0))
  await expect(tooMany).rejects.toEqual({ message: Message.EXCEED_CELL_QUOTA })
  await action.setValues(id, [[0, 0, 'a,'.repeat(20)]])
  await action.splitTextOfRange(range(0, 0, 0, 0))
  expect(workbook.getSheetDimension(id).colCount).toBe(21)
  await dataBridge.execCommand(doneActions.at(-1)!.getUndoCommand())
  expect(workbook.getSheetDimension(id).colCount).toBe(8)
})

// A JavaScript engine limits how many arguments a call can take, so a list with one entry for each
// of these rows can't be spread into one. The limit on cells is raised because 130,008 rows of 8
// columns make more than a million.
it('splits a column that has more rows than a call takes arguments', async () => {
  const { action, workbook, read } = createAction()
  vi.spyOn(workbook, 'getMaxCellCount').mockReturnValue(2_000_000)
  await action.applyInsertRowCol(id, 'insert_row', 8, 130_000, 0)
  await action.setValues(id, [[130_000, 4, 'a,b']])
  await action.splitTextOfRange(range(0, 4, 130_000, 4))
  expect(read()(130_000, 5)).toBe('b')
})

// The room is read once, before either insertion. One row more than that is refused as a whole,
// not cut down to what fits, so the second insertion still finds the full room.
it('inserts as many rows as the workbook has room for', async () => {
  const { action, workbook } = createAction()
  const room = workbook.getAvailableRowCount(id)
  const tooMany = action.applyInsertRowCol(id, 'insert_row', 1, room + 1, 0)
  await expect(tooMany).rejects.toEqual({ message: Message.EXCEED_CELL_QUOTA })
  await action.applyInsertRowCol(id, 'insert_row', 1, room, 0)
  expect(workbook.getSheetDimension(id).rowCount).toBe(8 + room)
})

// The places 5, 2 and 5 mean rows as they are before the edit. Inserting at 2 first would push row
// 5 to row 6. Named twice, row 5 gets two new rows above it, and the order in which the places are
// given makes no difference.
it('inserts from the end on, so that each place is the one that was meant', async () => {
  const { action, read } = createAction()
  await action.applyInsertRowCol(id, 'insert_row', [5, 2, 5], 1, 0)
  const values = Array.from({ length: 11 }, (_, row) => read()(row, 0))
  expect(values).toEqual([0, 10, null, 20, 30, 40, null, null, 50, 60, 70])
})

// 40 is missing from the filter's values, so row 4 is hidden. Of rows 3 to 6 the ones with 30, 50
// and 60 go, and 40 moves up to row 3. Row 0 is the header, which the filter doesn't hide.
it('removes rows, but none that a filter hides', async () => {
  const { action, workbook, read } = createAction()
  const { controller } = workbook.getSheetById(id)!
  controller.createFilter(range(0, 0, 7, 0), 'f')
  controller.enableFilter('f')
  const value = ['10', '20', '30', '50', '60', '70']
  await action.setFilter(id, 'f', 0, { type: 'value', value })
  await action.removeRowColByRanges(id, 'remove_row', [range(3, 0, 6, 7)])
  expect([0, 1, 2, 3, 4].map(row => read()(row, 0))).toEqual([0, 10, 20, 40, 70])
})

// Hidden rows count neither as source nor as target. With row 1 hidden the source is rows 2 and 3,
// so each second target has the rule: 4 and 6. With row 5 hidden, rows 4, 6 and 7 take from 2, 3
// and 2. Upwards the nearest row comes first: 4, 3 and 2 take from 6, 5 and 6.
it.each([
  ['from beside a hidden row', 2, [1, 3], [4, 7], 'down', [2, 4, 6]],
  ['over a hidden row', 2, [2, 3], [4, 7], 'down', [2, 4, 7]],
  ['upwards', 5, [5, 6], [2, 4], 'up', [3, 5]],
] as const)(
  'fills a rule along with its values, %s',
  async (_, ruled, source, target, direction, expected) => {
    const { action, workbook } = createAction()
    const sheet = workbook.getSheetById(id)!
    await action.createValidation(id, number, range(ruled, 0, ruled, 0))
    sheet.controller.createFilter(range(0, 0, 7, 0), 'f')
    const hidden = { 'from beside a hidden row': '10', 'over a hidden row': '50', upwards: '' }[_]
    const value = ['10', '20', '30', '40', '50', '60', '70'].filter(one => one !== hidden)
    await action.setFilter(id, 'f', 0, { type: 'value', value })
    const [from, to] = target.map(row => ({ row, col: 0 }))
    await action.autofill(id, from!, to!, range(source[0], 0, source[1], 0), direction)
    // The rule's source row is among those checked, so it appears in the expected list along with
    // the filled rows.
    const covered = [0, 1, 2, 3, 4, 5, 6, 7].filter(row =>
      sheet.getValidationPlugin()!.getCellValidation(row, 0),
    )
    expect(covered).toEqual(expected)
  },
)

// The merged cell is two rows high and is repeated over rows that are shown. With row 3 hidden,
// rows 4 to 7 take it twice, at 4 and 6. With row 5 hidden it fits on either side, at 3 and 6.
// Upwards from row 6, with row 3 hidden, it goes to rows 4 to 5 and 1 to 2.
it.each([
  ['behind a hidden row', '30', [1, 2], [3, 7], 'down', [4, 6]],
  ['on both sides of one', '50', [1, 2], [3, 7], 'down', [3, 6]],
  ['upwards', '30', [6, 7], [1, 5], 'up', [4, 1]],
] as const)(
  'repeats a merged cell %s',
  async (_, hidden, [top, bottom], target, direction, corners) => {
    const { action, workbook, read } = createAction()
    const sheet = workbook.getSheetById(id)!
    await action.setValues(id, [[top, 1, 'merged']])
    await action.mergeCells(id, [range(top, 1, bottom, 1)])
    sheet.controller.createFilter(range(0, 0, 7, 0), 'f')
    const value = ['10', '20', '30', '40', '50', '60', '70'].filter(one => one !== hidden)
    await action.setFilter(id, 'f', 0, { type: 'value', value })
    // Column A holds ten times the row, so the value 30 is hidden in row 3. What column B has
    // there is remembered before the fill and must not change.
    const hiddenRow = Number(hidden) / 10
    const kept = read()(hiddenRow, 1)

    const [from, to] = target.map(row => ({ row, col: 1 }))
    await action.autofill(id, from!, to!, range(top, 1, bottom, 1), direction)
    for (const row of corners) {
      const merged = sheet.getMergePlugin()!.getMergedRange(row, 1)?.toArray()
      // Each copy has its value in its upper row and covers that row and the next, in column B
      // alone.
      expect([read()(row, 1), merged]).toEqual(['merged', [row, 1, row + 1, 1]])
    }
    expect(read()(hiddenRow, 1)).toBe(kept)
  },
)

// Row 2, with 20, is hidden and keeps its value in all three cases. The sort deals out the other
// six values around it. The fill downwards sees 10 and 30 as its source, so it goes on by 20 from
// 50 to 110. The fill to the left copies column B, except for the 21 beside the hidden cell.
it.each<[string, Edit, readonly unknown[]]>([
  [
    'sorts',
    action => action.sort(id, range(1, 0, 7, 0), [{ col: 0, descending: true }]),
    [70, 20, 60, 50, 40, 30, 10],
  ],
  [
    'fills downwards',
    action =>
      action.autofill(id, { row: 4, col: 0 }, { row: 7, col: 0 }, range(1, 0, 3, 0), 'down'),
    [10, 20, 30, 50, 70, 90, 110],
  ],
  [
    'fills to the left',
    action =>
      action.autofill(id, { row: 1, col: 0 }, { row: 7, col: 0 }, range(1, 1, 7, 1), 'left'),
    [11, 20, 31, 41, 51, 61, 71],
  ],
])('%s only rows that a filter shows', async (_, edit, expected) => {
  const { action, workbook, read } = createAction()
  workbook.getSheetById(id)!.controller.createFilter(range(0, 0, 7, 0), 'f')
  const value = ['10', '30', '40', '50', '60', '70']
  await action.setFilter(id, 'f', 0, { type: 'value', value })
  await edit(action)
  expect([1, 2, 3, 4, 5, 6, 7].map(row => read()(row, 0))).toEqual(expected)
})

// '>' is no operator that is known here, and `op` leaves the operator out, so a second operand
// would be needed. '=' alone is an empty formula. 'contains' and 'cellIs' aren't taken for texts,
// and 'containsText' lacks its text. The last would make the formula itself the only item of the
// list.
it.each([
  { type: 'decimal', operator: '>', f1: 3 },
  { type: 'decimal', op: 'greaterThan', f1: 3 },
  { type: 'decimal', operator: 'greaterThan', f1: '=' },
  { type: 'text', operator: 'contains', text: 'a' },
  { type: 'text', operator: 'cellIs', text: 'a' },
  { type: 'text', operator: 'containsText' },
  { type: 'list', f1: '=$A$1:$A$3' },
])('refuses the validation %o, which would say nothing', async settings => {
  const { action, doneActions } = createAction()
  const edit = action.createValidation(id, settings as unknown as ValidationSettings, block)
  // This is an ordinary error and no `Refusal`, so `whileAllowed` passes it on with its message
  // instead of calling `fail`.
  await expect(edit).rejects.toThrow('Nobody knows')
  expect(doneActions).toEqual([])
})

it('defines names that formulas can use, and no others', async () => {
  const { action, workbook } = createAction()
  // In a formula these names would be read as something else or not at all: A1 and R1C1 as cells,
  // TRUE as a constant, a+b as a sum.
  for (const name of ['', '1x', 'a b', 'A1', 'R1C1', 'TRUE', 'a+b']) {
    await expect(action.createDefinedName(name, 'One!$B$2')).rejects.toEqual({})
  }
  // The reference may be given with an equal sign, as here, or without one, as in `define`. It
  // names B2, so the formula gives 11.
  await action.createDefinedName('total', '=One!$B$2')
  await action.setValues(id, [[0, 0, '=total']])
  expect(workbook.getSheetById(id)!.getCellFormulaValue(0, 0)).toBe(11)
})
