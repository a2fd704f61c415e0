import type { GridInstance } from '../../grid/grid-instance.ts'
import type { WorkbookAction } from '../action/workbook-action.ts'
import { CellEditor } from './cell-editor.ts'
import { TypingKeys } from './typing-keys.ts'
import { ValidationLists } from './validation-lists.ts'

/** Lets people type into the cells of a grid. Viewers never load this. */
export function enableEditing(hot: GridInstance, action: WorkbookAction): CellEditor {
  const editor = new CellEditor(hot, action)
  hot.cellEditorData = editor.data
  hot.activeEditor = editor
  new ValidationLists(hot, editor, action.dataBridge)
  hot.editors.enableEditing(new TypingKeys(hot, editor))
  return editor
}
