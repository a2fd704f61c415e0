import type { Workbook, WorkbookConstants } from './workbook.ts'

export interface SheetTabState {
  title: string
  hidden: boolean
  tabColor: string
  rowCount: number
  colCount: number
}

/** A workbook as a user interface shows it around the grid. */
export interface WorkbookState {
  current?: string
  version?: unknown
  order: string[]
  sheets: Record<string, SheetTabState>
  readonly: boolean
  commentable: boolean
  colors: string[]
  constants: WorkbookConstants
}

export function getWorkbookState(workbook: Workbook): WorkbookState {
  const { current, version } = workbook
  const sheets: Record<string, SheetTabState> = {}
  workbook.forAll(({ name, hidden, color }, id) => {
    sheets[id] = { title: name, hidden, tabColor: color, ...workbook.getSheetDimension(id) }
  })
  return {
    ...(current && { current: current.sheetId }),
    ...(version !== undefined && { version }),
    order: workbook.getOrder(),
    sheets,
    readonly: workbook.isReadonly(),
    commentable: workbook.isCommentable(),
    colors: [...workbook.collectColor()],
    constants: workbook.getConstants(),
  }
}
