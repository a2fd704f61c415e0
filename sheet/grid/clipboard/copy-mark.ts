import type { RangeJson } from '../../model/workbook/snapshot.ts'

/** Tells the engine's own copies from others. Other programs don't see it. */
export const markType = 'application/x-vnd.orlith.office.spreadsheet'

/** Where a copy comes from */
export interface CopyMark {
  /** Absent for a drawing */
  readonly range?: RangeJson | undefined
  /** Of the file */
  readonly id: string | undefined
  /** Of the sheet, without its prefix */
  readonly tid: string
}
