import type { EvalItem } from '../evaluate/workbook-access.ts'

/** What an evaluation tells of a formula beside its value. */
export class FormulaItemBase implements EvalItem {
  /** Address that the result links to. */
  href: string | undefined = undefined
  /** The number format that suits the result: an id of the style manager's, or a negative hint. */
  nfId: number | undefined = undefined
  circularRef = false
  /** Other subtotals leave it out. */
  isSubtotal = false
  /** Its value is no longer what the cells say. */
  needUpdate: boolean

  constructor(needUpdate = true) {
    this.needUpdate = needUpdate
  }

  markSubtotal(): void {
    this.isSubtotal = true
  }

  /** Keeps the first hint that isn't 0, the default format, unless forced. */
  setNfIdHint(id: number | undefined, isForced = false): void {
    if (isForced || !this.nfId) this.nfId = id ?? 0
  }

  resetNfIdHint(): void {
    this.nfId = undefined
  }

  isLink(): boolean {
    return this.href !== undefined
  }

  markCircularReference(): void {
    this.circularRef = true
  }

  // Only a `FormulaItem` takes note of these two.

  setUnknownName(_sheetName: string): void {}

  setSelfImplicit(): void {}

  reset(): void {
    this.href = undefined
    this.nfId = undefined
    this.circularRef = false
  }
}
