import { expect, it } from 'vitest'
import { sheetPlugins } from '../../features/sheet-plugins.ts'
import { SheetCommentStore } from '../../model/workbook/sheet-comment-store.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { WorkbookSerializer } from '../../model/workbook/workbook-serializer.ts'
import * as cells from '../commands/cell-commands.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import { createCompoundCommand } from '../commands/command-record.ts'
import * as filters from '../commands/filter-commands.ts'
import * as lines from '../commands/line-commands.ts'
import * as rules from '../commands/rule-commands.ts'
import * as names from '../commands/workbook-commands.ts'
import * as sheets from '../commands/worksheet-commands.ts'
import { EditingDataBridge } from './editing-data-bridge.ts'

const size = 8

function createSnapshot(): SheetSnapshot {
  const indexes = Array.from({ length: size }, (_, at) => at)
  const rows = indexes.map(row => [
    row,
    Object.fromEntries(indexes.map(col => [col, { v: col === 3 ? '=A1+B2' : row * 10 + col }])),
  ])
  return { rowCount: size, colCount: size, cells: Object.fromEntries(rows), cfs: [], drawing: [] }
}

function createBridge(): EditingDataBridge {
  const workbook = createWorkbook(
    { One: createSnapshot(), Two: createSnapshot() },
    { plugins: sheetPlugins },
  )
  workbook.setCommentStore(new SheetCommentStore())
  return new EditingDataBridge(workbook)
}

/** Undone, a filter is off and a rule has no place; the sheet still knows them for the redo. */
function listFeatures(snapshot: SheetSnapshot) {
  const { mergeCells, filter, validation, cfs, fixedRowTop, fixedColumnLeft } = snapshot
  return {
    ...{ mergeCells, cfs, fixedRowTop, fixedColumnLeft },
    filter: filter?.enabled ? filter : null,
    validation: Object.values(validation ?? {}).filter(({ ranges }) => String(ranges)),
  }
}

/** What each place holds and looks like, and what the features have */
function save(workbook: Workbook): unknown {
  const serializer = new WorkbookSerializer(workbook)
  const content = workbook.listSheets().map(sheet => ({
    features: listFeatures(JSON.parse(workbook.getWorksheetSnapshotSync(sheet))),
    rows: sheet.getRowsStateJSON(),
    cols: sheet.getColsStateJSON(),
    rtl: sheet.isRtl(),
    places: Array.from({ length: sheet.countRows() }, (_, row) =>
      Array.from({ length: sheet.countCols() }, (_, col) => {
        const { value = null, note = '' } = sheet.getCellModel(row, col) ?? {}
        const look = JSON.stringify(sheet.getComputedCellStyle(row, col).toStyleJSON())
        return [value, note, look].join(' ')
      }),
    ),
  }))
  return structuredClone({
    content,
    // A scope without names is as good as none.
    define: Object.values(serializer.getDefine()).flatMap(scope => Object.entries(scope)),
    index: serializer.getIndex(),
    rules: serializer.getProtection(),
  })
}

const id = 'sh_1'
const range = [1, 1, 2, 2] as const
const rule = { type: 'range', range: 'B2', sheetId: id, creator: 1, acl: null, description: '' }

const commands: readonly CommandRecord[] = [
  cells.createValueCommand(id, [
    [0, 0, '12%'],
    [1, 1, '=C3'],
  ]),
  cells.createNoteCommand(id, [[0, 0, 'Note']]),
  cells.createFormatCommand(id, [[0, 0, '0.00']]),
  cells.createStyleCommand(id, 'Font', [[0, 0, { bold: true }]]),
  cells.createStyleCommand(id, 'Border', [[2, 2, { top: '#00FF00' }]]),
  cells.createDimensionStyleCommand(id, 'row', 'Fill', [[2, { bg: 'FFEE00' }]]),
  cells.createGlobalStyleCommand(id, 'Font', { italic: true }),
  cells.createMergeCommand(id, true, range),
  createCompoundCommand([
    cells.createMergeCommand(id, true, range),
    cells.createMergeCommand(id, true, [5, 5, 6, 6]),
    cells.createUnmergeOverlapsCommand(id, [0, 0, 3, 3]),
  ]),
  cells.createClearRangeDataCommand(id, range),
  cells.createMoveFormulaRangeCommand(id, [0, 0, 1, 1], id, [4, 4, 5, 5]),
  cells.createRemoveFormulaRangeCommand(id, [0, 0, 0, 0]),
  lines.createResizeRowCommand(id, 1, 3, 40),
  lines.createResizeColumnCommand(id, 1, 3, [40, 50, 60]),
  lines.createInsertRowColCommand(id, 'row', 2, 2, 1),
  lines.createRemoveRowColCommand(id, 'row', 1, 2),
  lines.createRemoveRowColCommand(id, 'col', 0, 3),
  lines.createFixRowCommand(id, 2),
  lines.createHiddenCommand(id, true, 'row', 2, 3),
  lines.createGroupCommand(id, 'col', 1, 2),
  lines.createUpdateGroupCommand(id, 'row', 1, [1, 2, 1]),
  lines.createSetWorksheetRtlCommand(id, true),
  filters.createCreateFilterCommand(id, 'f', [0, 0, 5, 3]),
  rules.createCreateValidationCommand(id, { validId: 'v', type: 'number', op: '>', f1: '3' }, 'B2'),
  names.createCreateDefineCommand('total', 'SUM(One!$A$1:$A$3)'),
  names.createCreateRuleCommand({ ...rule, ruleId: 'r' }),
  sheets.createRenameWorksheetCommand(id, 'Renamed'),
  sheets.createSetWorksheetHiddenCommand(id, true),
  sheets.createSetWorksheetColorCommand(id, 'FF0000'),
  sheets.createReorderWorksheetCommand(['sh_2', id]),
  sheets.createDeleteWorksheetCommand('sh_2'),
]

it.each(commands.map(command => [command.cmd, command] as const))(
  'runs "%s", undoes it and does it again',
  async (_, command) => {
    const bridge = createBridge()
    const workbook = bridge.getWorkbook()
    const before = save(workbook)
    const action = await bridge.execCommand(structuredClone(command))
    const after = save(workbook)
    expect(after).not.toEqual(before)
    const undone = await bridge.execCommand(action!.getUndoCommand())
    expect(save(workbook)).toEqual(before)
    await bridge.execCommand(action!.getRedoCommand())
    expect(save(workbook)).toEqual(after)
    await bridge.execCommand(action!.getUndoCommand())
    await bridge.execCommand(undone!.getUndoCommand())
    expect(save(workbook)).toEqual(after)
  },
)

it('takes back what a failing command has done, and tells nobody', async () => {
  const bridge = createBridge()
  const told: unknown[] = []
  bridge.events.on('afterCommand', record => told.push(record))
  const before = save(bridge.getWorkbook())
  const broken = { cmd: 'value', id, changes: null }
  const command = createCompoundCommand([lines.createRemoveRowColCommand(id, 'row', 1, 2), broken])
  await expect(bridge.execCommand(command)).rejects.toThrow(TypeError)
  expect([save(bridge.getWorkbook()), told]).toEqual([before, []])
  expect(await bridge.execCommand(cells.createValueCommand(id, []))).toBeUndefined()
  expect(await bridge.execCommand(cells.createValueCommand('gone', [[0, 0, 1]]))).toBeUndefined()
})
