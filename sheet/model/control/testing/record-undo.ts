import type { Sheet } from '../../cells/sheet.ts'
import type { Axis } from '../../range/coord.ts'
import type { StyleType, StyleValue } from '../../style/cell-style-setters.ts'
import { isRichText } from '../../style/rich-text.ts'
import type { Workbook } from '../../workbook/workbook.ts'
import type { RestoreData } from '../sheet/restore-data.ts'

type CellChange = readonly [row: number, col: number, old: never, now: unknown]

const styleTypes = ['Font', 'Fill', 'Alignment', 'Format', 'Border', 'QuotePrefix'] as const

/** Notes what changes, from hooks and events alone. The result undoes it all, the last change first. */
export function recordUndo(workbook: Workbook): () => void {
  const steps: (() => void)[] = []
  let isRecording = true
  const add = (step: () => void) => {
    if (isRecording) steps.push(step)
  }
  const { hooks } = workbook
  const controller = workbook.getController()
  /** A sheet that was deleted comes back as another object. */
  const find = ({ sheetId }: Sheet) => workbook.getSheetById(sheetId)!.controller

  hooks.add('afterChange', (sheet: Sheet, rows: readonly CellChange[], source: string) => {
    // Formulas that followed a change come back with its undo.
    if (source === 'formula') return
    const former = rows.map(([row, col, old]) => [row, col, old] as const)
    add(() => find(sheet).setDataAtCell(former))
  })
  hooks.add('afterNoteChange', (sheet: Sheet, rows: readonly CellChange[]) => {
    add(() => find(sheet).setNote(rows.map(([row, col, old]) => [row, col, old])))
  })
  for (const type of styleTypes) {
    hooks.add(`after${type}Change`, (sheet: Sheet, rows: readonly CellChange[]) => {
      const former = rows.map(([row, col, old]) => [row, col, old] as const)
      add(() => find(sheet).setStyleByType(type, former, true))
    })
  }
  for (const [name, axis] of [
    ['Row', 'row'],
    ['Col', 'col'],
  ] as const) {
    hooks.add(`afterCreate${name}`, (sheet: Sheet, index: number, amount: number) => {
      add(() => find(sheet).alterGrid(`remove_${axis}`, index, amount))
    })
    hooks.add(`beforeRemove${name}`, (sheet: Sheet, index: number, amount: number) => {
      const data = collectLines(sheet, axis, index, amount)
      add(() => find(sheet).alterGrid(`insert_${axis}`, index, amount, -1, data))
    })
    hooks.add(
      `after${name}StyleChange`,
      (
        sheet: Sheet,
        type: StyleType,
        rows: readonly (readonly [number, StyleValue, unknown])[],
        _replace: boolean,
        { cellChanges }: { cellChanges: readonly CellChange[] },
      ) => {
        const lines = rows.map(([index, old]) => [index, old] as const)
        const cells = cellChanges.map(([row, col, old]) => [row, col, old] as const)
        add(() => find(sheet)[`set${name}Style`](type, lines, true, cells))
      },
    )
  }
  hooks.add('afterAddInternalLink', (sheet: Sheet, { id }: { id: string }) => {
    add(() => find(sheet).removeInternalLink(id))
  })
  controller.on('deleteWorksheet', (id, pos, info, content) => {
    add(() => controller.undeleteWorksheet(id, pos!, info!, content))
  })
  controller.on('renameWorksheet', (id, old) => add(() => controller.renameWorksheet(id, old)))
  controller.on('reorderWorksheet', old => add(() => controller.reorderWorksheet(old)))
  controller.on('afterClearComment', list => {
    add(() => controller.commentController.pasteCommentFromJson(list))
  })
  controller.on('afterCreateComment', json => {
    add(() => controller.commentController.clearCommentFromJson([json]))
  })
  return () => {
    isRecording = false
    for (const step of steps.reverse()) step()
  }
}

/** All that is in the rows or columns, before they go. */
function collectLines(sheet: Sheet, axis: Axis, index: number, amount: number): RestoreData {
  const format = {
    font: [] as [number, number, object][],
    fill: [] as [number, number, object][],
    numberFormat: [] as [number, number, string | null][],
    quotePrefix: [] as [number, number, boolean][],
  }
  const changes: [number, number, unknown][] = []
  const notes: [number, number, string][] = []
  sheet.getDataModel().forEachCellModel((cell, row, col) => {
    const line = axis === 'row' ? row : col
    if (line < index || line >= index + amount) return
    const style = cell.getCellStyle()
    if (!style.getFont().isDefault()) format.font.push([row, col, style.getFont().toJSON()])
    if (!style.getFill().isDefault()) format.fill.push([row, col, style.getFill().toJSON()])
    format.numberFormat.push([row, col, style.getNumberFormat().fc])
    if (style.getQuotePrefix()) format.quotePrefix.push([row, col, true])
    const { value, note } = cell
    if (value !== null) changes.push([row, col, isRichText(value) ? value.toJSON() : value])
    if (note) notes.push([row, col, note])
  })
  const { nameController } = sheet.getWorkbook().getController()
  const crossInfo = sheet.formula!.getCrossInfo()
  sheet.formula!.removeCrossInfo()
  return {
    format,
    changes,
    notes,
    hyperlinks: sheet.getHyperlinkModel().getHyperlinksByDim(axis, index, index + amount - 1),
    crossInfo: crossInfo!,
    define: nameController.collectRemovedInfo(axis, index, amount),
  }
}
