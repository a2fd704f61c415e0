/*
 * Decodes the bytes to text and picks a reader by what the text holds. The first page of a web
 * archive, or text that is named or looks like HTML, goes to readHtml; RTF is left to the caller,
 * and the rest becomes one paragraph a line.
 */
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { decodePage } from '../../text/decode-page.ts'
import { pagesInWebArchive } from '../../text/web-archive.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { readHtml } from './read-html.ts'
import { textRun } from './word-elements.ts'

/** A web page, a saved page or a plain text as `w:body`. Undefined for RTF. */
export function readText(
  bytes: Uint8Array,
  isNamedHtml: boolean,
  budget: ReadingBudget,
): XmlElement | undefined {
  budget.readText(bytes.length)
  const text = decodePage(bytes)
  if (text.startsWith('{\\rtf')) return undefined
  const isHtml = isNamedHtml || /^\s*<(?:!doctype|html|body|head|div|p|\?xml)\b/i.test(text)
  const page = pagesInWebArchive(text).next().value ?? (isHtml ? text : undefined)
  // Each of them may become an element.
  budget.addElements(countBreaks(page ?? text))
  if (page !== undefined) return readHtml(page, budget)
  // The last line break goes first: "a\nb\n" gives two paragraphs, not three.
  const lines = text.replace(/\r?\n$/, '').split(/\r?\n/)
  return makeElement(
    'w:body',
    {},
    lines.map(line => makeElement('w:p', {}, [textRun(line)])),
  )
}

function countBreaks(text: string): number {
  let count = 0
  for (let at = 0; at < text.length; at++) {
    const code = text.charCodeAt(at)
    // Tabs count, too, as textRun makes an element of each.
    if (code === 9 || code === 10) count++
  }
  return count
}
