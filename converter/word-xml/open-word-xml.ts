import type { OfficePackage } from '../container/office-package.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { parseXml } from '../xml/parse-xml.ts'
import { openFlatPackage } from './flat-package.ts'
import { openOlderWordXml } from './open-older-word-xml.ts'

/** Opens a Word file in a single XML text: a package whose parts stand below each other, or an older one of its own form. */
export function openWordXml(bytes: Uint8Array, budget: ReadingBudget): OfficePackage {
  budget.readText(bytes.length)
  const root = parseXml(bytes, budget)
  return root.name === 'pkg:package'
    ? openFlatPackage(root, budget)
    : openOlderWordXml(root, budget)
}
