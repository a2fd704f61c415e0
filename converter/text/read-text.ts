import type { BuiltDocument } from '../container/built-document.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { textRun } from '../word-elements.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { decodePage } from './decode-page.ts'
import { PagePictures } from './html/page-pictures.ts'
import { PageTexts } from './html/page-texts.ts'
import { readHtml } from './html/read-html.ts'
import { partsOfWebArchive } from './web-archive.ts'

/** Old Macs end lines with "\r" alone, and some scripts with "\r\r\n". */
const lineEnd = /\r{0,2}\n|\r/

export interface ReadText {
  /** `w:body` */
  readonly body: XmlElement
  /** A web page says itself how it looks. */
  readonly isPage: boolean
}

/**
 * A web page, a saved page or a plain text. Its pictures are added to `file`. `name` is that of the text's own file, if it has
 * one: a page may be known by that alone.
 */
export function readText(
  bytes: Uint8Array,
  file: BuiltDocument,
  budget: ReadingBudget,
  name = '',
): ReadText {
  budget.readText(bytes.length)
  const text = decodePage(bytes)
  const isHtml =
    /\.x?html?$/i.test(name) || /^\s*<(?:!doctype|html|body|head|div|p|\?xml)\b/i.test(text)
  const parts = partsOfWebArchive(text)
  const page = parts.find(({ type }) => type === 'text/html')?.readText()
  const html = page ?? (isHtml ? text : undefined)
  // Each of them may become an element.
  budget.addElements(countTabsAndLines(html ?? text))
  if (html !== undefined) {
    const pictures = new PagePictures(file, parts)
    return { body: readHtml(html, pictures, new PageTexts(file), budget), isPage: true }
  }
  const lines = text.split(lineEnd)
  if (lines.length > 1 && lines.at(-1) === '') lines.pop()
  const paragraphs = lines.map(line => makeElement('w:p', {}, [textRun(line)]))
  return { body: makeElement('w:body', {}, paragraphs), isPage: false }
}

function countTabsAndLines(text: string): number {
  let count = 0
  for (let at = 0; at < text.length; at++) {
    const sign = text[at]
    if (sign === '\t' || sign === '\n' || (sign === '\r' && text[at + 1] !== '\n')) count++
  }
  return count
}
