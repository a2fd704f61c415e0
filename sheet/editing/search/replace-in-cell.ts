import { cellValueToEditorText } from '../../cell/editor-text.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { isRichText } from '../../model/style/rich-text.ts'
import type { Coord } from '../../range/coord.ts'
import type { CellEntry } from '../commands/command-record.ts'
import { TextRunList } from '../editor/text/text-run-list.ts'

/**
 * What somebody would type into the cell to have the replacement there. Null where there is nothing to
 * replace: what a formula or a pivot table shows isn't written in the cell.
 */
export function replaceInCell(
  sheet: Sheet,
  { row, col }: Coord,
  pattern: RegExp,
  replacement: string,
): CellEntry | null {
  const typed = cellValueToEditorText(sheet, row, col)
  const text = isRichText(typed) ? typed.getText() : typed
  if (text.startsWith('=') || sheet.getCellProperty(row, col, 'pivot')) return null
  const style = sheet.getComputedCellStyle(row, col)
  // The apostrophe that marks a text is no part of it.
  const first = style.quotePrefix ? 1 : 0
  const found = [...text.matchAll(pattern)].filter(({ index }) => index >= first)
  if (found.length === 0) return null
  let list = TextRunList.fromValue(typed, style.getFont())
  for (const { index: start, 0: match } of found.toReversed()) {
    const end = start + match.length
    // A text that is put in looks as what stands before it. So it comes behind the match, which goes afterwards.
    list = list.insert(replacement, end).replace({ start, end }, '')
  }
  return [row, col, list.getFinalValue()]
}
