import type { GridInstance } from '../../grid/grid-instance.ts'
import { WorkbookAction } from '../action/workbook-action.ts'
import { CellEditor } from './cell-editor.ts'
import { TypingKeys } from './typing-keys.ts'
import { ValidationLists } from './validation-lists.ts'

/** Lets people type into the cells of a grid. Viewers never load this. */
export function enableEditing(grid: GridInstance, action: WorkbookAction): CellEditor {
  // The grid may go over to another workbook.
  const getAction = () => {
    const shown = grid.getAction()
    return shown instanceof WorkbookAction ? shown : action
  }
  const editor = new CellEditor(grid, getAction)
  grid.cellEditorData = editor.data
  grid.activeEditor = editor
  new ValidationLists(grid, editor, getAction)
  grid.editors.enableEditing(new TypingKeys(grid, editor))
  return editor
}
