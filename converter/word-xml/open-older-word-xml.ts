import { BuiltDocument } from '../container/built-document.ts'
import type { OfficePackage } from '../container/office-package.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { programPart } from '../orders-by-runs.ts'
import { makeElement } from '../xml/make-element.ts'
import { childElement, type XmlElement } from '../xml/xml-element.ts'
import { OlderElements } from './older-elements.ts'
import { makeNumbering } from './older-lists.ts'

/** Brings the XML form of Word files from before there were packages into the parts of a modern one. */
export function openOlderWordXml(root: XmlElement, budget: ReadingBudget): OfficePackage {
  const file = new BuiltDocument(budget)
  const older = new OlderElements(file)
  const contentOf = (name: string) => older.translateAll(childElement(root, name)?.children ?? [])
  file.add(
    file.mainPart,
    makeElement('w:document', {}, [makeElement('w:body', {}, contentOf('w:body'))]),
  )
  file.addBeside('styles', makeElement('w:styles', {}, contentOf('w:styles')))
  file.addBeside('numbering', makeNumbering(contentOf('w:lists')))
  file.addBeside('settings', makeElement('w:settings', {}, contentOf('w:docPr')))
  // Has each run laid out in its own direction, as only Word writes such files: see `ordersByRuns`.
  file.add(programPart, makeElement('Properties'))
  older.finish()
  return file
}
