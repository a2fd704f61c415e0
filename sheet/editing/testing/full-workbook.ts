/*
 * Builds a workbook whose two sheets refer to each other in many ways, and turns a workbook into
 * plain data that can be compared with an earlier state. `openFullWorkbook` fills the cells first
 * and then adds the features through the same actions and commands that editing uses, with a stub
 * in place of the user interface. `saveAll` takes what `save` gives and evens out differences that
 * mean nothing, such as the order of merged cells or the way a rule's ranges are cut.
 */
import { SHEET_PLUGINS } from '../../features/sheet-plugins.ts'
import { SheetCommentStore } from '../../model/workbook/sheet-comment-store.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { createPivotTable } from '../../pivot/testing/create-pivot-table.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { EditingUIBridge } from '../action/edit-context.ts'
import { WorkbookAction } from '../action/workbook-action.ts'
import { EditingDataBridge } from '../bridge/editing-data-bridge.ts'
import { createPivotTableCommand } from '../commands/pivot-commands.ts'
import { PivotTableManager } from '../pivot/pivot-table-manager.ts'
import { editingPlugins } from '../plugins/editing-plugins.ts'
import type { Action } from '../undo/action.ts'
import { save } from './editable-workbook.ts'

/**
 * Larger than the filled A1:H9, so that there are empty rows and columns too; the pivot table
 * starts in one of those rows.
 */
export const fullSheetSize = { rows: 16, cols: 10 } as const

const harvest = [
  ['Orchard', 'Crates'],
  ['Hill', 3],
  ['Mill', 5],
]

/** Numbers in A1:G9, and beside them formulas that read ranges of both sheets. */
function createCells(other: string): SheetSnapshot {
  // By row index, for column H: key 1 is the formula in H2. They mix relative, absolute and
  // whole-column references, a defined name and the other sheet. Rows 6 and 7 have none.
  const formulas: Readonly<Record<number, string>> = {
    0: '=SUM(A1:A3)',
    1: `=SUM(B2:C6)+${other}!B3`,
    2: `=SUM(${other}!A2:B5)`,
    3: '=total',
    4: '=COUNT($A$1:D4)',
    5: '=SUM(C:D)',
    8: '=A9',
  }
  // A number tells where it stood at first: D3, at row 2 and column 3, holds 23. So a value that
  // has moved can be recognized.
  const cells = Array.from({ length: 9 }, (_, row) => {
    const numbers = Array.from({ length: 7 }, (_, col) => [col, { v: row * 10 + col }])
    const formula = formulas[row]
    return [row, Object.fromEntries([...numbers, ...(formula ? [[7, { v: formula }]] : [])])]
  })
  return {
    rowCount: fullSheetSize.rows,
    colCount: fullSheetSize.cols,
    cells: Object.fromEntries(cells),
  }
}

/**
 * First row, first column, last row, last column, all from 0: `area(5, 4, 6, 5)` is E6:F7.
 */
const area = (...corners: [number, number, number, number]) => new SheetRange(...corners)
const corner = (row: number, col: number) => ({ row, col, rowOffset: 1, colOffset: 1 })

/** Two sheets, of which the first has one of everything that a sheet can carry; nothing to undo yet */
export async function openFullWorkbook() {
  const workbook = createWorkbook(
    { One: createCells('Two'), Two: createCells('One') },
    {
      plugins: [...SHEET_PLUGINS, ...editingPlugins],
      maxCellCount: 5000,
      createPivotTables: one => new PivotTableManager(one),
    },
  )
  // The actions below name sheets by id, `sh_1` and `sh_2`, while formulas use the names `One` and
  // `Two`.
  workbook.setCurrent('sh_1')
  workbook.setCommentStore(new SheetCommentStore())
  const dataBridge = new EditingDataBridge(workbook)
  const doneActions: Action[] = []
  // Answers each question with yes and gives the key in place of a text, so no action waits for a
  // user. The cast is needed as only these members exist.
  const uiBridge = {
    getUserInfo: () => ({ uid: 1, gids: [], canOrganize: true }),
    getString: (_section: string, key: string) => key,
    onAlert: async () => {},
    onConfirm: async () => true,
    onMessage: async () => {},
    onActionDone: () => {},
    onLockUI: () => {},
    onReleaseUI: () => {},
  } as unknown as EditingUIBridge
  // Keeps finished actions in a plain list, which the caller gets as well and can take them from
  // to undo.
  const undoRedo = { doneActions, done: (one: Action) => doneActions.push(one) }
  const action = new WorkbookAction({ dataBridge, uiBridge, undoRedo })

  const id = 'sh_1'
  // Gives `=total` in H4 something to refer to: 10 + 11 + 20 + 21 + 30 + 31 = 123.
  await action.createDefinedName('total', '=SUM(One!$A$2:$B$4)')
  await action.mergeCells(id, area(5, 4, 6, 5))
  await action.setStyleMeta(id, area(2, 0, 3, fullSheetSize.cols - 1), 'Fill', 'bg', 'FF0000')
  // Crosses the fill of rows 3 and 4 at C3:C4, where this later one is applied on top.
  await action.setStyleMeta(id, area(0, 2, fullSheetSize.rows - 1, 2), 'Fill', 'bg', '00FF00')
  const listed = { type: 'list', operator: 'listRange' } as const
  await action.createValidation(id, { ...listed, f1: '=$A$2:$A$5' }, area(1, 1, 4, 1))
  await action.createValidation(id, { ...listed, f1: '=Two!$A$2:$A$5' }, area(1, 3, 4, 3))
  const more = { type: 'decimal', operator: 'greaterThan', f1: '=A3' } as const
  // The reference is relative, unlike those of the two lists above.
  await action.createValidation(id, more, area(3, 5, 8, 5))
  const greater = { type: 'cellIs', operator: 'greaterThan' }
  await action.addCf(id, { ...greater, id: 'above', f1: '=A1', ranges: 'C2:D8' })
  await action.addCf(id, { type: 'expression', id: 'two', f1: '=$B2>Two!A3', ranges: 'A3:B9' })
  await action.createFilter(id, area(0, 0, 8, 3))
  // The filter's id is known only once it has been created, and `setFilter` needs it.
  const filter = await dataBridge.getActiveFilterData(id)
  // Column A holds 10 to 80 below the header row; 40, 70 and 80 are missing from the list.
  const value = ['10', '20', '30', '50', '60']
  await action.setFilter(id, filter!.id, 0, { type: 'value', value })
  const anchored = { type: 2, from: corner(2, 2), to: corner(4, 4) } as const
  await action.insertChart(id, 'own', anchored, { displayRange: 'A2:C5' })
  // Lies on the second sheet but reads the first, so a change to the rows of `One` concerns it
  // too.
  await action.insertChart('sh_2', 'other', anchored, { displayRange: 'One!A2:A5' })
  await action.applyLink(id, 7, 1, 'Example', 'https://example.com')
  await action.applyInternalLink(id, 7, 3, 'Here', { sheetId: id, range: 'B3:B5' })
  await action.applyInternalLink('sh_2', 7, 3, 'There', { sheetId: id, range: 'B3' })
  await action.applyNote(id, area(2, 2, 2, 2), 'note')
  await action.createComment(1, { sheetId: id, row: 3, col: 3, text: 'Why?' })
  await action.group(id, 'row', area(6, 0, 7, 0))
  await action.fixRow(id, 1)
  const table = createPivotTable(harvest, { row: ['Orchard'], data: ['Crates'] })
  const location = { sheetId: id, coord: { row: 11, col: 1 } }
  // Places the table at B12, below the filled cells. The location is spread in last, so it wins
  // over any that the table's own data has.
  await dataBridge.execCommand(
    createPivotTableCommand({ ...table.toJSON(), location }, table.cache.toJSON()),
  )
  // Empties the list in place, because `undoRedo` holds the same array. From here on it has only
  // what the caller does.
  doneActions.length = 0
  return { workbook, dataBridge, action, doneActions }
}

/** Which cells each rule covers, and how it reads. Ranges may be cut in other pieces afterwards. */
function listRules(workbook: Workbook): unknown {
  return workbook.listSheets().map(sheet => {
    // Lists the cells one by one as text, so A1:A4 and the pair A1:A2, A3:A4 come out alike once
    // sorted. A cell that two ranges of a rule cover is listed twice.
    const cover = (ranges: readonly SheetRange[]) =>
      ranges.flatMap(range =>
        Array.from(range.iterateCoords(), cell => String(Object.values(cell))),
      )
    const formats = (sheet.getCfPlugin()?.cfs ?? []).map(rule => ({
      ...rule.serialize(),
      ranges: cover(rule.ranges).sort(),
    }))
    // A rule without ranges covers nothing and is left out, as it may remain in the map after an
    // undo.
    const validations = [...(sheet.getValidationPlugin()?.validationMap.values() ?? [])]
      .filter(({ ranges }) => ranges.length > 0)
      .map(rule => ({ ...rule.cloneConfig(), ranges: cover(rule.ranges).sort() }))
    return { formats, validations }
  })
}

/**
 * Only the part that `saveAll` takes apart is typed; the rest is passed on as it is.
 */
interface Saved {
  readonly content: readonly { readonly features: Record<string, unknown> }[]
}

/** In an order of its own, where the sheet has none */
export function saveAll(workbook: Workbook): unknown {
  const saved = save(workbook) as Saved
  const sortList = (list: unknown) => (list as unknown[]).map(one => JSON.stringify(one)).sort()
  const content = saved.content.map(sheet => {
    // Conditional formats and validations are taken out here because `listRules` gives them by the
    // cells they cover. Merged cells and links are sorted as text, so that only their content
    // counts.
    const { cfs: _, validation: __, mergeCells, hyperlinks, ...features } = sheet.features
    const sets = { mergeCells: sortList(mergeCells), hyperlinks: sortList(hyperlinks) }
    return { ...sheet, features: { ...features, ...sets } }
  })
  // Only the first sheet is asked, where `openFullWorkbook` puts its pivot table, and only the
  // location is kept.
  const tables = workbook.getPivotTableManager().listPivotTableLocations('sh_1')
  return structuredClone({
    ...saved,
    content,
    rules: listRules(workbook),
    tables: String(tables.map(one => JSON.stringify(one.location))),
  })
}
