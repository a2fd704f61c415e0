import type { OfficePackage } from '../container/office-package.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { parseXml } from '../xml/parse-xml.ts'
import { openFlatPackage } from './flat-package.ts'
import { openOlderWordXml } from './open-older-word-xml.ts'

/** Opens a Word document in a single XML text: the parts of a modern package one after the other, or the older form. */
export function openWordXml(bytes: Uint8Array, budget: ReadingBudget): OfficePackage {
  budget.readText(bytes.length)
  const root = parseXml(bytes, budget)
  return root.name === 'pkg:package'
    ? openFlatPackage(root, budget)
    : openOlderWordXml(root, budget)
}
