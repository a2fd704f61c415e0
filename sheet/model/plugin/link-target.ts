import { getSingleFormulaRange } from '../../syntax/range-text.ts'
import type { PlacedRef } from '../../syntax/references.ts'
import type { Sheet } from '../cells/sheet.ts'
import type { Workbook } from '../workbook/workbook.ts'
import { writeLinkHash } from './link-hash.ts'

/** The cells to which a link into the workbook leads. */
export interface LinkTarget {
  readonly ref: PlacedRef
  readonly sheet: Sheet
  /** What a click opens. */
  readonly hash: string
}

/** Undefined for a link out of the workbook, and while the sheet doesn't exist. */
export function findLinkTarget(location: string, workbook: Workbook): LinkTarget | undefined {
  const ref = getSingleFormulaRange(location)
  const sheet = ref?.shName && workbook.getSheetByName(ref.shName)
  if (!ref || !sheet) return undefined
  return { ref, sheet, hash: writeLinkHash(location, sheet) }
}
