export interface WorkbookConstants {
  /** As many cells as all sheets may have together before none may grow any more. */
  readonly MAX_CELL_COUNT: number
  /** Whether pivot tables and their cells may be edited. */
  readonly PIVOT_TABLE_ENABLED: boolean
}

export interface SheetTabState {
  title: string
  hidden: boolean
  tabColor: string
  rowCount: number
  colCount: number
}

/** A workbook as a user interface shows it around the grid. */
export interface WorkbookState {
  /** The id of the shown sheet */
  current?: string
  version?: unknown
  /** The ids of all sheets */
  order: string[]
  /** By id */
  sheets: Record<string, SheetTabState>
  readonly: boolean
  commentable: boolean
  /** All in use, such as "ff0000", for the person to choose again */
  colors: string[]
  constants: WorkbookConstants
}
