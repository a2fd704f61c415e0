import { BuiltDocument } from '../container/built-document.ts'
import type { OfficePackage } from '../container/office-package.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { readText } from './read-text.ts'

/** Makes a Word file of a web page, a saved page or a plain text. */
export function openPlainText(bytes: Uint8Array, budget: ReadingBudget): OfficePackage {
  const file = new BuiltDocument(budget)
  const read = readText(bytes, file, budget)
  file.add(file.mainPart, makeElement('w:document', {}, [read.body]))
  // Texts without a look of their own are laid out with spaces.
  file.addBeside(
    'styles',
    read.isPage ? makeStyles('Times New Roman', 24) : makeStyles(typewriter, 20),
  )
  return file
}

const typewriter = 'Courier New'

/** `size` counts in half points. */
function makeStyles(font: string, size: number): XmlElement {
  const look = makeElement('w:rPr', {}, [
    makeElement('w:rFonts', { 'w:ascii': font, 'w:hAnsi': font }),
    makeElement('w:sz', { 'w:val': size }),
    // As browsers draw them.
    makeElement('w14:ligatures', { 'w14:val': 'standard' }),
  ])
  const usual = makeElement('w:docDefaults', {}, [makeElement('w:rPrDefault', {}, [look])])
  return makeElement('w:styles', {}, [usual])
}
