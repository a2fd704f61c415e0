import { SHEET_PLUGINS } from '../../features/sheet-plugins.ts'
import { SheetCommentStore } from '../../model/workbook/sheet-comment-store.ts'
import type { SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { WorkbookSerializer } from '../../model/workbook/workbook-serializer.ts'
import { EditingDataBridge } from '../bridge/editing-data-bridge.ts'
import { editingPlugins } from '../plugins/editing-plugins.ts'

const size = 8

function createSnapshot(): SheetSnapshot {
  const indexes = Array.from({ length: size }, (_, at) => at)
  const rows = indexes.map(row => [
    row,
    Object.fromEntries(indexes.map(col => [col, { v: col === 3 ? '=A1+B2' : row * 10 + col }])),
  ])
  return { rowCount: size, colCount: size, cells: Object.fromEntries(rows), cfs: [], drawing: [] }
}

/** Two sheets, each with numbers, and formulas in the fourth column */
export function createBridge(): EditingDataBridge {
  const workbook = createWorkbook(
    { One: createSnapshot(), Two: createSnapshot() },
    { plugins: [...SHEET_PLUGINS, ...editingPlugins], maxCellCount: 1000 },
  )
  workbook.setCurrent('sh_1')
  workbook.setCommentStore(new SheetCommentStore())
  return new EditingDataBridge(workbook)
}

interface FilterSnapshot {
  readonly enabled?: boolean
  readonly filters?: object
  readonly filterView?: readonly FilterSnapshot[]
}

/** Undone, a filter is off and a rule has no place; the sheet still knows them for the redo. */
function listFeatures(snapshot: SheetSnapshot) {
  const { mergeCells, filter, validation, cfs, fixedRowTop, fixedColumnLeft } = snapshot
  const { filterView = [], ...ownFilter } = (filter ?? {}) as FilterSnapshot
  return {
    mergeCells,
    cfs,
    fixedRowTop,
    fixedColumnLeft,
    filters: [ownFilter, ...filterView]
      .filter(({ enabled }) => enabled)
      .map(one => ({ ...one, filters: Object.values(one.filters ?? {}).filter(Boolean) })),
    hyperlinks: snapshot.hyperlinks ?? [],
    drawing: snapshot.drawing ?? [],
    validation: Object.values(validation ?? {}).filter(({ ranges }) => String(ranges)),
  }
}

/** Without their looks, which their places tell: a column may have the style of the sheet, or none. */
const withoutStyles = (lines: readonly object[]) => lines.map(line => ({ ...line, s: undefined }))

/** What each place holds and looks like, and what the features have */
export function save(workbook: Workbook): unknown {
  const serializer = new WorkbookSerializer(workbook)
  const content = workbook.listSheets().map(sheet => ({
    features: listFeatures(JSON.parse(workbook.getWorksheetSnapshotSync(sheet))),
    rows: withoutStyles(sheet.getRowsStateJSON()),
    cols: withoutStyles(sheet.getColsStateJSON()),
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
    comments: workbook.getCommentStore()?.toJSON(),
  })
}
