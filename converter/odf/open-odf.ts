import type { OfficePackage } from '../container/office-package.ts'
import { openPackage } from '../container/open-package.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { childElement, elements, type XmlElement } from '../xml/xml-element.ts'
import { WorkbookWriter } from './sheets/workbook-writer.ts'
import { openSlides } from './slides/open-slides.ts'
import { openText } from './text/open-text.ts'

type ContentOpener = (
  source: OfficePackage,
  content: XmlElement,
  sheets: WorkbookWriter,
) => OfficePackage

/** By what the body of a document holds. */
const openers: ReadonlyMap<string, ContentOpener> = new Map<string, ContentOpener>([
  ['office:text', openText],
  ['office:spreadsheet', (_source, content, sheets) => sheets.finish(content)],
  ['office:presentation', openSlides],
])

/** Brings an OpenDocument file into the parts of a modern one. Throws for kinds that nobody reads. */
export function openOdf(bytes: Uint8Array, budget: ReadingBudget): OfficePackage {
  const file = openPackage(bytes, budget)
  // Takes the rows of a spreadsheet while the content is read, and leaves all other content alone.
  const sheets = new WorkbookWriter(file)
  const content = file.readXml('content.xml', (element, around) => sheets.take(element, around))
  const body = childElement(content, 'office:body')
  const open = (body ? elements(body) : []).map(({ name }) => openers.get(name)).find(Boolean)
  if (!content || !open) throw new Error('The file holds no text, sheets or slides.')
  return open(file, content, sheets)
}
