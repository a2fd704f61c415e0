import type { OfficePackage } from '../container/office-package.ts'
import { openPackage } from '../container/open-package.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { openSheets } from './sheets/open-sheets.ts'
import { openText } from './text/open-text.ts'

/** Brings an OpenDocument file into the parts of a modern one. Throws for kinds that nobody reads. */
export function openOdf(bytes: Uint8Array, budget: ReadingBudget): OfficePackage {
  const file = openPackage(bytes, budget)
  const kind = new TextDecoder().decode(file.readBytes('mimetype'))
  return /spreadsheet/.test(kind) ? openSheets(file) : openText(file)
}
