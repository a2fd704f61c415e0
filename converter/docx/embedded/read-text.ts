import { decodeText, detectCharset } from '#common/charset.ts'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { readHtml } from './read-html.ts'
import { pageInWebArchive } from './web-archive.ts'
import { textRun } from './word-elements.ts'

/** A web page, a saved page or a plain text as `w:body`. Undefined for RTF. */
export function readText(
  bytes: Uint8Array,
  isNamedHtml: boolean,
  budget: ReadingBudget,
): XmlElement | undefined {
  budget.readText(bytes.length)
  const text = decodeText(charsetOf(bytes), bytes)
  if (text.startsWith('{\\rtf')) return undefined
  const isHtml = isNamedHtml || /^\s*<(?:!doctype|html|body|head|div|p|\?xml)\b/i.test(text)
  const page = pageInWebArchive(text) ?? (isHtml ? text : undefined)
  // Each of them may become an element.
  budget.addElements(countBreaks(page ?? text))
  if (page !== undefined) return readHtml(page, budget)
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
    if (code === 9 || code === 10) count++
  }
  return count
}

/** Web pages name their character set near the top. */
function charsetOf(bytes: Uint8Array): string {
  const detected = detectCharset(bytes)
  if (detected.startsWith('utf')) return detected
  const start = new TextDecoder('windows-1252').decode(bytes.subarray(0, 2048))
  const named = /<meta[^>]*charset\s*=\s*["']?([\w-]+)/i.exec(start)?.[1]
  try {
    return named ? new TextDecoder(named).encoding : detected
  } catch {
    return detected
  }
}
