import type { RangeJson } from '../../model/workbook/snapshot.ts'

/** Tells the engine's own copies from others. Other programs don't see it. */
export const markType = 'application/x-vnd.orlith.office.spreadsheet'

/** Where a copy comes from */
export interface CopyMark {
  /** Absent for a drawing */
  readonly range?: RangeJson | undefined
  /** The file, by the id that the host gave it */
  readonly id: string | undefined
  /** The sheet, by its id without the "sh_" at its beginning */
  readonly tid: string
}
