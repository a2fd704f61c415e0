import { expect, it } from 'vitest'
import {
  EditingDataBridge,
  editableFeatures,
  editingPlugins,
  LocaleHelper,
  loadWorkbook,
  SHEET_PLUGINS,
  Sheet,
  SheetRange,
  UIBridge,
  Workbook,
  WorkbookAction,
  WorkbookSerializer,
  type WorkbookSnapshot,
} from './index.ts'

class AppBridge extends UIBridge {
  getUserInfo() {
    return { uid: 1, gids: [], canOrganize: true }
  }

  onMessage(): void {}
}

function openWorkbook(snapshot: WorkbookSnapshot) {
  const plugins = [...SHEET_PLUGINS, ...editingPlugins]
  const constants = { MAX_CELL_COUNT: 1000, PIVOT_TABLE_ENABLED: true }
  const workbook = new Workbook(
    new LocaleHelper(),
    Sheet,
    plugins,
    constants,
    false,
    editableFeatures,
  )
  loadWorkbook(workbook, snapshot)
  const dataBridge = new EditingDataBridge(workbook)
  return { workbook, action: new WorkbookAction({ dataBridge, uiBridge: new AppBridge() }) }
}

/** As an app would put it together. */
function save(workbook: Workbook): WorkbookSnapshot {
  const serializer = new WorkbookSerializer(workbook)
  const sheets = workbook.listSheets().map(sheet => {
    const text = [...serializer.getWorksheetGenerator(sheet)].join('')
    return [sheet.sheetId, JSON.parse(text)]
  })
  const saved = {
    index: serializer.getIndex(),
    style: serializer.getStyle(),
    define: serializer.getDefine(),
    comment: serializer.getComment(),
    protection: serializer.getProtection(),
    externals: serializer.getExternalLinks(),
    pivotCaches: serializer.getPivotCaches(),
    pivotTables: serializer.getPivotTables(),
    ...Object.fromEntries(sheets),
  }
  return JSON.parse(JSON.stringify(saved))
}

const empty = { styles: [], fonts: [], fills: [], alignments: [], borders: [], numberFormats: [] }

it('saves a workbook that was changed, and opens it again', async () => {
  const { workbook, action } = openWorkbook({
    index: { order: ['sh_1', 'sh_2'], sheets: { sh_1: { title: 'A' }, sh_2: { title: 'B' } } },
    style: empty,
    sh_1: { rowCount: 20, colCount: 8 },
    sh_2: { rowCount: 5, colCount: 5 },
  })
  const range = new SheetRange(0, 0, 3, 1)
  await action.setValues(
    'sh_1',
    [
      [0, 0, 'Sum'],
      [1, 0, 2],
      [2, 0, '=A2*B!A1'],
    ],
    'edit',
  )
  await action.setValues('sh_2', [[0, 0, 21]], 'edit')
  await action.setFormat('sh_1', range, '0.00')
  await action.mergeCells('sh_1', new SheetRange(5, 0, 6, 1))
  await action.createFilter('sh_1', range)
  await action.createDefinedName('rate', '=B!$A$1')
  const position = { type: 0, top: 10, left: 20, width: 300, height: 200 } as const
  await action.insertChart('sh_1', 'c1', position, { displayRange: 'A1:A3' })
  const saved = save(workbook)
  const opened = openWorkbook(structuredClone(saved)).workbook
  expect(opened.getSheetById('sh_1')!.getCellTextDesc(2, 0)?.v).toBe('42.00')
  expect(save(opened)).toEqual(saved)
})
