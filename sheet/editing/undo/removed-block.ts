import type { Sheet } from '../../model/cells/sheet.ts'
import { getRemovedInfoHook } from '../../model/plugin/line-hooks.ts'
import type { NoteRow, RemovedInfo, RestoreData } from '../../model/plugin/restore-data.ts'
import type { CellStyle } from '../../model/style/cell-style.ts'
import type { StyleValue } from '../../model/style/cell-style-setters.ts'
import type { StyleRecord } from '../../model/style/style-record.ts'
import type { Axis } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { isEmptyValue } from '../../shared/empty-value.ts'
import { toPlainValue } from '../commands/command-record.ts'

/** Null where a cell has the default: its column may have another look by the time it comes back. */
const write = <Values extends object>(part: StyleRecord<Values>) =>
  part.isDefault() ? null : part.toJSON()

/** All that rows or columns hold, read before they are removed. An insertion can bring it back. */
export function collectRemovedBlock(
  sheet: Sheet,
  axis: Axis,
  index: number,
  amount: number,
): RestoreData & { nfRefs: number[]; nfs: string[] } {
  const last = index + amount - 1
  const block = sheet.getLineRange(axis, index, last)
  const { changes, notes, styled } = collectCells(sheet, axis, block)
  const styles = <Value>(read: (style: CellStyle) => Value) =>
    styled.map(([row, col, style]) => [row, col, read(style)] as const)

  const info: RemovedInfo[] = []
  sheet.runHooks(getRemovedInfoHook(axis), info, index, amount)
  const crossInfo = sheet.formula?.getCrossInfo()
  // Taken out, or the next removal would find it, too.
  sheet.formula?.removeCrossInfo()
  const workbook = sheet.getWorkbook()
  const { nameController } = workbook.getController()
  return {
    format: {
      font: styles(style => write(style.getFont())),
      fill: styles(style => write(style.getFill())),
      alignment: styles(style => write(style.getAlignment())),
      border: styles(style => style.getBorder().b),
      numberFormat: styles(style => style.getNumberFormat().fc),
      quotePrefix: styles(style => style.getQuotePrefix()),
    },
    lineFormat: collectLineFormat(sheet, axis, index, last),
    changes,
    // `ActionAccumulator` fills these two.
    nfRefs: [],
    nfs: [],
    notes,
    info,
    crossInfo: crossInfo ?? null,
    hyperlinks: sheet.getHyperlinkModel().getHyperlinksByDim(axis, index, last),
    define: nameController.collectRemovedInfo(axis, index, amount),
    pivotTable: {
      sources: workbook.getPivotTableManager().collectSourceInfo?.(sheet.sheetId, block) ?? [],
    },
  }
}

/**
 * Rows that come back are new at first, and look as the columns do that cross them; columns look as the rows. So
 * `styled` has only the cells that looked otherwise.
 */
function collectCells(sheet: Sheet, axis: Axis, block: SheetRange) {
  const worksheet = sheet.getDataModel()
  const globalXf = worksheet.getGlobalXf()
  const changes: [row: number, col: number, value: unknown][] = []
  const notes: NoteRow[] = []
  const styled: (readonly [row: number, col: number, style: CellStyle])[] = []
  block.forAll((row, col) => {
    const cell = worksheet.getCell(row, col)
    if (!isEmptyValue(cell?.value)) changes.push([row, col, toPlainValue(cell!.value)])
    if (cell?.note) notes.push([row, col, cell.note])
    const emptyXf = worksheet.getEmptyXf(row, col)
    const crossing = axis === 'row' ? worksheet.getColInfo(col) : worksheet.getRowInfo(row)
    if ((cell?.xfId ?? emptyXf) !== emptyXf || emptyXf !== (crossing?.s ?? globalXf)) {
      styled.push([row, col, sheet.getComputedCellStyle(row, col)])
    }
  })
  return { changes, notes, styled }
}

/** The looks that the lines have for places without a cell */
function collectLineFormat(
  sheet: Sheet,
  axis: Axis,
  first: number,
  last: number,
): NonNullable<RestoreData['lineFormat']> {
  const worksheet = sheet.getDataModel()
  const lines: (readonly [index: number, style: CellStyle])[] = []
  for (let index = first; index <= last; index++) {
    const xf = worksheet.getLineInfo(axis, index)?.s
    if (xf !== undefined) lines.push([index, sheet.getStyleManager().getCellStyle(xf)])
  }
  if (lines.length === 0) return []
  const list = (read: (style: CellStyle) => StyleValue) =>
    lines.map(([index, style]) => [index, read(style)] as const)
  return [
    ['Font', list(style => write(style.getFont()))],
    ['Fill', list(style => write(style.getFill()))],
    ['Alignment', list(style => write(style.getAlignment()))],
    ['Border', list(style => style.getBorder().b ?? null)],
    ['Format', list(style => style.getNumberFormat().fc ?? null)],
    ['QuotePrefix', list(style => style.getQuotePrefix())],
  ]
}
