import type { SelectionMode, TableColumn } from '../table-types.ts'

const fileListKey = '__file_list_selection_mode__'
const usualKey = '__actionable_selection_mode__'
/** px: a checkbox or a radio button between its paddings */
const selectionWidth = 44

/** The column whose boxes select rows. `keyMember` is where columns have their key. */
export function selectionColumn(mode: SelectionMode, keyMember: string): TableColumn {
  const isFileList = mode === 'file-list'
  const key = isFileList ? fileListKey : usualKey
  return {
    [keyMember]: key,
    field: key,
    action: isFileList || mode === 'none' ? 'checkbox' : mode,
    className: 'selection-mode',
    fieldClassName: 'selection-mode',
    width: selectionWidth,
    align: 'center',
    disableSort: true,
    hideMenuItem: true,
    mobile: false,
  }
}

export function isSelectionKey(key: string): boolean {
  return key === fileListKey || key === usualKey
}
