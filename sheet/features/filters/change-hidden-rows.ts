import type { Sheet } from '../../model/cells/sheet.ts'
import type { HiddenInfo } from '../../model/plugin/editing-plugins.ts'
import type { Span } from '../../range/span.ts'
import { RunBuilder } from '../../shared/line-runs.ts'

/**
 * Hides rows and shows others. Gives those that weren't hidden, or shown, before: an undo turns them
 * alone round.
 */
export function changeHiddenRows(sheet: Sheet, info: HiddenInfo): HiddenInfo {
  const plugin = sheet.getPlugin('orliHideRowCol')
  const show = listRowsToChange(sheet, info.show, false)
  const hide = listRowsToChange(sheet, info.hide, true)
  if (show.length > 0) plugin?.setHiddenInfo(show, false)
  if (hide.length > 0) plugin?.setHiddenInfo(hide, true)
  return { show, hide }
}

function listRowsToChange(
  sheet: Sheet,
  spans: readonly Span[] = [],
  hidden: boolean,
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
