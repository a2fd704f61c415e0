import type { GridInstance } from '../../grid/grid-instance.ts'
import type { WorkbookAction } from '../action/workbook-action.ts'
import { CellEditor } from './cell-editor.ts'
import { TypingKeys } from './typing-keys.ts'
import { ValidationLists } from './validation-lists.ts'

/** Lets people type into the cells of a grid. Viewers never load this. */
export function enableEditing(grid: GridInstance, action: WorkbookAction): CellEditor {
  const editor = new CellEditor(grid, action)
  grid.cellEditorData = editor.data
  grid.activeEditor = editor
  new ValidationLists(grid, editor, action.dataBridge)
  grid.editors.enableEditing(new TypingKeys(grid, editor))
  return editor
}
