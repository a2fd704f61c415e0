import type { Sheet } from '../../model/cells/sheet.ts'
import type { HiddenInfo } from '../../model/plugin/editing-plugins.ts'
import type { Span } from '../../range/span.ts'
import { RunBuilder } from '../../shared/line-runs.ts'

/**
 * Hides rows and shows others. Gives only the rows that this changed: an undo must leave those alone that were
 * hidden, or shown, before.
 */
export function changeHiddenRows(sheet: Sheet, info: HiddenInfo): HiddenInfo {
  const plugin = sheet.getPlugin('orliHideRowCol')
  const show = listRowsToChange(sheet, false, info.show)
  const hide = listRowsToChange(sheet, true, info.hide)
  if (show.length > 0) plugin?.setHiddenInfo(show, false)
  if (hide.length > 0) plugin?.setHiddenInfo(hide, true)
  return { show, hide }
}

function listRowsToChange(
  sheet: Sheet,
  hidden: boolean,
  spans: readonly Span[] = [],
): readonly Span[] {
  const rows = new RunBuilder()
  const last = sheet.countRows() - 1
  const lines = sheet.hidden
  if (!lines) return []
  for (const { from, to } of spans) {
    for (let row = Math.max(from, 0); row <= Math.min(to, last); row++) {
      if (lines.isHiddenRow(row) !== hidden) rows.push(row)
    }
  }
  return rows.getResult()
}
