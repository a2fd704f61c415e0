import { BuiltDocument } from '../container/built-document.ts'
import type { OfficePackage } from '../container/office-package.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { readText } from '../docx/embedded/read-text.ts'
import { makeElement } from '../xml/make-element.ts'
import { isWebPage } from './is-web-page.ts'

/** Makes a Word file of a web page, a saved page or a plain text. */
export function openPlainText(bytes: Uint8Array, budget: ReadingBudget): OfficePackage {
  const file = new BuiltDocument(budget)
  file.add(file.mainPart, makeElement('w:document', {}, [readText(bytes, false, budget)]))
  // Web pages say themselves how they look; texts are laid out with spaces.
  if (!isWebPage(bytes)) file.addBeside('styles', typewriterStyles)
  return file
}

const typewriter = 'Courier New'
const typewriterStyles = makeElement('w:styles', {}, [
  makeElement('w:docDefaults', {}, [
    makeElement('w:rPrDefault', {}, [
      makeElement('w:rPr', {}, [
        makeElement('w:rFonts', { 'w:ascii': typewriter, 'w:hAnsi': typewriter }),
        makeElement('w:sz', { 'w:val': 20 }),
      ]),
    ]),
  ]),
])
