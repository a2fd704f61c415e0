import type { Axis } from '../../../range/coord.ts'
import type { CellValue } from '../../cells/cell-model.ts'
import type { Sheet } from '../../cells/sheet.ts'
import type { ChangeRow } from '../../cells/value-change.ts'
import type { NoteRow, RestoreData } from '../../plugin/restore-data.ts'
import type { PluginName } from '../../plugin/sheet-plugins.ts'
import { setDimensionStyles } from '../../style/dimension-styles.ts'
import { reviveRichTextChanges } from '../../style/rich-text.ts'
import type { StyleSetter } from '../../style/style-setter.ts'
import { replaceCellStyles } from './range-format.ts'
import { repairCrossData } from './repair-cross-data.ts'

/** What is restored doesn't count as typed. */
const source = 'inserted_data'

/** A plugin that keeps something for rows and columns. */
interface LineOwner {
  repairRow?(info: unknown, index: number, amount: number): void
  repairCol?(info: unknown, index: number, amount: number): void
}

interface LineRestorer extends StyleSetter {
  setNote(notes: readonly NoteRow[], source: string): void
}

/** Fills lines that have just been inserted with what they held before they were removed. */
export function restoreLines(
  controller: LineRestorer,
  axis: Axis,
  { index, count }: { readonly index: number; readonly count: number },
  data: RestoreData,
): void {
  const { sheet } = controller
  const { format = {}, changes = [], notes = [], hyperlinks = [], info = [] } = data
  // No hook runs for it: it belongs to the insertion.
  for (const [type, lines] of data.lineFormat ?? []) {
    setDimensionStyles(sheet, axis, type, lines, true)
  }
  replaceCellStyles(controller, format, source)
  restoreValues(sheet, reviveRichTextChanges(changes))
  controller.setNote(notes, source)
  for (const link of hyperlinks) sheet.getHyperlinkModel().addHyperlink(link)
  for (const { pluginName, rowInfo, colInfo } of info) {
    const plugin = sheet.getPlugin(pluginName as PluginName) as LineOwner | undefined
    if (axis === 'row') plugin?.repairRow?.(rowInfo, index, count)
    else plugin?.repairCol?.(colInfo, index, count)
  }
  repairCrossData(sheet.getWorkbook(), data)
}

/** Faster than `setDataAtCell`, as nothing was there: a column may bring back a hundred thousand cells. */
function restoreValues(
  sheet: Sheet,
  cells: readonly (readonly [row: number, col: number, value: unknown])[],
): void {
  const rows = cells.map(([row, col, value]): ChangeRow => [row, col, null, value])
  for (const [row, col, value] of cells) sheet.setDataAtCell(row, col, value as CellValue)
  sheet.runHooks('afterChange', rows, source)
  sheet.formula?.followRestoredCells(cells)
}
