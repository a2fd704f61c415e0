/*
 * Listens to a workbook's hooks and controller events and turns what they report into small
 * functions that take the change back, kept in a stack. Undoing pops them from the end, since a
 * step's rows and columns fit the workbook as it stood right after its own change. A flag stops
 * recording meanwhile, for an undo goes through the same controllers. Steps that work on a sheet
 * look it up by id when they run, not when they are made.
 */
import { type Axis, axes } from '../../../range/coord.ts'
import type { Sheet } from '../../cells/sheet.ts'
import { getLineHook } from '../../plugin/line-hooks.ts'
import type { StyleValue } from '../../style/cell-style-setters.ts'
import { isRichText } from '../../style/rich-text.ts'
import type { StyleRecord } from '../../style/style-record.ts'
import type { Workbook } from '../../workbook/workbook.ts'
import type { RestoreData } from '../sheet/restore-data.ts'
import type { AppliedChanges } from '../sheet/sheet-controller.ts'

type CellChange = readonly [row: number, col: number, old: unknown, ...unknown[]]
type LineChange = readonly [index: number, old: unknown, now: unknown]

/**
 * `as const` keeps the literal types, from which the hook names below are built, such as
 * `afterFontChange`.
 */
const styleTypes = ['Font', 'Fill', 'Alignment', 'Format', 'Border', 'QuotePrefix'] as const

export interface UndoRecord {
  /**
   * Works as a mark: if it gives 4 before a command that adds three steps, `undoTo(4)` later takes
   * back just those three.
   */
  countChanges(): number
  /** Undoes the last changes until so many are left. */
  undoTo(count: number): void
}

/** Notes what changes, from hooks and events alone. */
export function recordUndo(workbook: Workbook): UndoRecord {
  const steps: (() => void)[] = []
  let isRecording = true
  // Without the flag, an undo that fires a hook would push a new step, and the loop in `undoTo`
  // might not get down to its count.
  const add = (step: () => void) => {
    if (isRecording) steps.push(step)
  }
  const { hooks } = workbook
  const controller = workbook.getController()
  /** A sheet that was deleted comes back as another object. */
  const find = ({ sheetId }: Sheet) => workbook.getSheetById(sheetId)!.controller

  hooks.add('afterChange', (sheet, rows, source) => {
    // Formulas that followed a change come back with its undo.
    if (source === 'formula') return
    const former = listFormerCells(rows)
    add(() => find(sheet).setDataAtCell(former))
  })
  hooks.add('afterNoteChange', (sheet, rows) => {
    add(() => find(sheet).setNote(listFormerCells(rows)))
  })
  for (const type of styleTypes) {
    hooks.add(`after${type}Change`, (sheet, rows) => {
      const former = listFormerCells(rows)
      add(() => find(sheet).setStyleByType(type, former, true))
    })
  }
  for (const axis of axes) {
    // Two rows inserted at 3 are undone by `remove_row` at 3 with amount 2. Steps recorded later
    // have already run by then.
    hooks.add(getLineHook('afterCreate', axis), (sheet: Sheet, index: number, amount: number) => {
      add(() => find(sheet).alterGrid(`remove_${axis}`, index, amount))
    })
    hooks.add(getLineHook('beforeRemove', axis), (sheet: Sheet, index: number, amount: number) => {
      // Read at once, not inside the step: when the step runs, the lines are gone.
      const data = collectLines(sheet, axis, index, amount)
      add(() => find(sheet).alterGrid(`insert_${axis}`, index, amount, -1, data))
    })
    hooks.add(
      axis === 'row' ? 'afterRowStyleChange' : 'afterColStyleChange',
      (sheet, type, rows, _replace, { cellChanges }) => {
        // Styling a line can change cells too, so one step puts back both.
        const lines = listFormerLines(rows)
        const cells = listFormerCells(cellChanges)
        add(() => {
          if (axis === 'row') find(sheet).setRowStyle(type, lines, true, cells)
          else find(sheet).setColStyle(type, lines, true, cells)
        })
      },
    )
  }
  hooks.add('afterGlobalStyleChange', (sheet, type, [old], _replace, changes) => {
    const rows = listFormerLines(changes.rowChanges)
    const cols = listFormerLines(changes.colChanges)
    const cells = listFormerCells(changes.cellChanges)
    add(() => find(sheet).setGlobalStyle(type, old as StyleValue, true, rows, cols, cells))
  })
  hooks.add(
    'afterMoveFormulaRange',
    (sheet, source, targetId, target, keepMovingPart, _applied, collected) => {
      // The first four arguments of the opposite move: what was the target is now the source. It
      // has to start from the sheet the range went to, so the step asks for `targetId`.
      const back = [target, sheet.sheetId, source, keepMovingPart] as const
      add(() => {
        const { controller } = workbook.getSheetById(targetId)!
        controller.moveFormulaRange(...back, collected as AppliedChanges)
      })
    },
  )
  hooks.add('afterRemoveFormulaRange', (sheet, range, _applied, collected) => {
    add(() => find(sheet).removeFormulaRange(range, collected as AppliedChanges))
  })
  hooks.add('afterAddInternalLink', (sheet: Sheet, { id }: { id: string }) => {
    add(() => find(sheet).removeInternalLink(id))
  })
  controller.on('deleteWorksheet', (id, pos, info, content) => {
    add(() => controller.undeleteWorksheet(id, pos!, info!, content))
  })
  controller.on('renameWorksheet', (id, old) => add(() => controller.renameWorksheet(id, old)))
  // The event tells the new state, so its opposite is the former one.
  controller.on('setWorksheetHidden', (id, hidden) => {
    add(() => controller.setWorksheetHidden(id, !hidden))
  })
  controller.on('reorderWorksheet', old => add(() => controller.reorderWorksheet(old)))
  controller.on('afterClearComment', list => {
    add(() => controller.commentController.pasteCommentFromJson(list))
  })
  controller.on('afterCreateComment', json => {
    add(() => controller.commentController.clearCommentFromJson([json]))
  })
  controller.on('createRule', ({ ruleId }) => add(() => controller.ruleController.delete(ruleId)))
  controller.on('removeRule', rule => {
    const json = rule.toJSON()
    add(() => controller.ruleController.create(json))
  })
  controller.on('updateRule', (id, old) => add(() => controller.ruleController.update(id, old)))
  controller.on('afterModifyDefinedName', ({ name, value, scope }) => {
    // Both are pairs of former and new. After a change from `a` to `b` the entry is found under
    // `b`, which is `name[1]`, and gets `a` back.
    const former = { name: name[0], value: value[0] }
    add(() => controller.nameController.modify(name[1], former, scope))
  })
  return {
    countChanges: () => steps.length,
    undoTo(count) {
      isRecording = false
      // Last in, first out. A step leaves the stack before it runs, and a count no lower than the
      // length does nothing.
      while (steps.length > count) steps.pop()!()
      isRecording = true
    },
  }
}

/**
 * Turns `[2, 3, 'old', 'new']` into `[2, 3, 'old']`, the form the setters take. `never` fits
 * whichever value type a setter asks for.
 */
function listFormerCells(rows: readonly CellChange[]) {
  return rows.map(([row, col, old]) => [row, col, old as never] as const)
}

function listFormerLines(rows: readonly LineChange[]) {
  return rows.map(([index, old]) => [index, old as StyleValue] as const)
}

/** All that is in the rows or columns, before they go. */
function collectLines(sheet: Sheet, axis: Axis, index: number, amount: number): RestoreData {
  const last = index + amount - 1
  const block = sheet.getLineRange(axis, index, last)
  const cells = Array.from(block.iterateCoords(), ({ row, col }) => ({
    row,
    col,
    cell: sheet.getCellModel(row, col),
    style: sheet.getComputedCellStyle(row, col),
  }))
  type Looks = (typeof cells)[number]['style']
  const list = <Value>(read: (style: Looks) => Value) =>
    cells.map(({ row, col, style }) => [row, col, read(style)] as const)
  // Null stands for a part that has nothing but defaults.
  const write = <Values extends object>(part: StyleRecord<Values>) =>
    part.isDefault() ? null : part.toJSON()
  const changes = cells.flatMap(({ row, col, cell }): [number, number, unknown][] => {
    // Cells without a value are left out, but 0, `false` and an empty text are kept, for only null
    // and undefined end up as null here.
    const value = cell?.value ?? null
    return value === null ? [] : [[row, col, isRichText(value) ? value.toJSON() : value]]
  })
  const { nameController } = sheet.getWorkbook().getController()
  // Has to be read before the next line removes it.
  const crossInfo = sheet.formula!.getCrossInfo()
  sheet.formula!.removeCrossInfo()
  return {
    format: {
      font: list(style => write(style.getFont())),
      fill: list(style => write(style.getFill())),
      alignment: list(style => write(style.getAlignment())),
      border: list(style => style.getBorder().b),
      numberFormat: list(style => style.getNumberFormat().fc),
      quotePrefix: list(style => style.getQuotePrefix()),
    },
    changes,
    notes: cells.map(({ row, col, cell }) => [row, col, cell?.note]),
    hyperlinks: sheet.getHyperlinkModel().getHyperlinksByDim(axis, index, last),
    crossInfo: crossInfo!,
    define: nameController.collectRemovedInfo(axis, index, amount),
  }
}
