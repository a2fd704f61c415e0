import type { Worksheet } from '../cells/worksheet.ts'
import type { StyleManager } from '../style/style-manager.ts'
import type { WorkbookParts } from './parts.ts'
import type { SheetInfo } from './workbook-sheets.ts'

type Sheet = WorkbookParts['sheet']

/** The styles that a sheet uses, without the default one. */
export function collectStyles({
  cellCollections,
  rowInfos,
  colInfos,
  globalInfo,
}: Worksheet): Set<number> {
  const ids = new Set<number>()
  for (const row of cellCollections) {
    row?.forEach(({ xfId }) => {
      ids.add(xfId)
    })
  }
  for (const info of [...rowInfos, ...colInfos, globalInfo]) if (info?.s) ids.add(info.s)
  ids.delete(0)
  return ids
}

/** The colours of styles, tabs, charts and conditional formats, in lower case without "#". */
export function collectColors(
  styles: StyleManager,
  sheets: readonly SheetInfo<Sheet>[],
): Set<string> {
  const colors = styles.collectColor(new Set())
  for (const { sheet, color } of sheets) {
    if (color) colors.add(color.toLowerCase())
    sheet.getDrawingPlugin()?.collectColor(colors)
    sheet.getCfPlugin()?.collectColor(colors)
  }
  return colors
}

/** Whether anything in the workbook says in which direction it reads. */
export function hasRtlContent(styles: StyleManager, sheets: readonly Sheet[]): boolean {
  if (sheets.some(sheet => sheet.isRtl())) return true

  const hasOrder = styles.getStyle('styles').map(style => style.getAlignment().hasReadingOrder())
  if (!hasOrder.includes(true)) return false
  return sheets.some(sheet =>
    sheet
      .getDataModel()
      .cellCollections.some(row => row?.cells.some(cell => cell && hasOrder[cell.xfId])),
  )
}
