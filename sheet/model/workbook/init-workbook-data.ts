import { alignmentKeysByShort, fontKeysByShort, renameKeys } from '../style/short-keys.ts'
import type { StyleSnapshot, WorkbookSnapshot } from './snapshot.ts'
import { StoredLinks } from './stored-links.ts'
import type { Workbook } from './workbook.ts'

/** Reads what belongs to the workbook as a whole. Mends the snapshot's order of sheets, by which they are read afterwards. */
export function initWorkbookData(workbook: Workbook, snapshot: WorkbookSnapshot): void {
  const { index, define, pivotCaches, pivotTables } = snapshot
  workbook.getStyleManager().init(expandStyleKeys(snapshot.style))
  workbook.getNameManager().init(define)
  workbook.fileFormulas = index.fileFormulas
  if (index.fileFormulas) workbook.formulas?.readAsInFiles()
  workbook.getPivotTableManager().init({ caches: pivotCaches ?? [], tables: pivotTables ?? [] })
  if (workbook.canChange()) workbook.control.read(snapshot)
  else workbook.storedLinks = new StoredLinks(snapshot.externals)
  workbook.setMaxIndex(index.maxIndex || 0)
  workbook.setMaxPivotTableIndex(index.maxPivotIndex || 0)
  // Each sheet once, also where a damaged file lists it twice.
  index.order = [...new Set(index.order)]
}

function expandStyleKeys(style: StyleSnapshot): StyleSnapshot {
  return {
    ...style,
    fonts: style.fonts.map(font => renameKeys(fontKeysByShort, font)),
    alignments: style.alignments.map(alignment => renameKeys(alignmentKeysByShort, alignment)),
  }
}
