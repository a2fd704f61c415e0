import type { StyleManager, StyleParts } from '../../style/style-manager.ts'
import type { SheetSnapshot, WorksheetContent } from '../../workbook/snapshot.ts'
import { renameSheetInSnapshot } from './rename-in-snapshot.ts'

/**
 * The snapshot of a sheet that is to join the workbook under the title, with the workbook's own styles.
 * Null where the content can't be read.
 */
export function readWorksheetContent(
  { ws, style, rewriteTitle }: WorksheetContent,
  title: string,
  styles: StyleManager,
): SheetSnapshot | null {
  let snapshot: SheetSnapshot
  let parts: StyleParts | undefined
  try {
    snapshot = JSON.parse(ws)
    parts = style ? JSON.parse(style) : undefined
  } catch {
    return null
  }
  if (typeof snapshot !== 'object' || snapshot === null) return null
  const isWhole = rewriteTitle === undefined || renameSheetInSnapshot(snapshot, rewriteTitle, title)
  if (!isWhole) return null
  if (parts) replaceStyles(snapshot, styles.addParts(parts))
  return snapshot
}

/** Anything that names a style. */
interface Styled {
  s?: number
}

function replaceStyles(snapshot: SheetSnapshot, ids: ReadonlyMap<number, number>): void {
  const replace = (record: Styled | null | undefined) => {
    if (record?.s) record.s = ids.get(record.s) ?? 0
  }
  for (const row of Object.values(snapshot.cells ?? {})) Object.values(row ?? {}).forEach(replace)
  Object.values(snapshot.rows ?? {}).forEach(replace)
  Object.values(snapshot.cols ?? {}).forEach(replace)
  snapshot.colSpans?.forEach(replace)
  replace(snapshot.global)
}
