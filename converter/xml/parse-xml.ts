import { charsetOfXml } from '#common/charsets/xml-charset.ts'
import { normalizeLineBreaks } from '#common/text/line-breaks.ts'
import { ReadingBudget } from '../container/reading-budget.ts'
import { scanXml } from './scan-xml.ts'
import { type ElementTaker, TreeBuilder } from './tree-builder.ts'
import type { XmlElement } from './xml-element.ts'

/**
 * The root element of an XML text, in UTF-8 or UTF-16 when given as bytes. Of a text that is cut short it has what had
 * ended. Throws when the text holds no element, declares entities (office files never do, and they could make it grow
 * without end), or is filled beyond all measure.
 */
export function parseXml(
  source: string | Uint8Array,
  budget = new ReadingBudget(),
  take?: ElementTaker,
): XmlElement {
  const text = typeof source === 'string' ? source : decodeXml(source)
  const builder = new TreeBuilder(budget, take)
  scanXml(normalizeLineBreaks(text), builder)
  return builder.finish()
}

/** The beginning of an XML text. */
export interface XmlStart {
  /** all that had ended, and what was open around it */
  readonly root: XmlElement
  readonly text: string
  /** where the rest of the text begins */
  readonly end: number
  /** the names of what is open there, from the root on */
  readonly around: readonly string[]
}

/**
 * Reads a long text only up to the end of the first element of which `isEnough` is true. Undefined when there
 * is none among the first `limit` characters.
 */
export function parseXmlStart(
  source: Uint8Array,
  isEnough: ElementTaker,
  limit: number,
  budget = new ReadingBudget(),
): XmlStart | undefined {
  const text = normalizeLineBreaks(decodeXml(source))
  let around: readonly string[] = []
  const builder = new TreeBuilder(budget, (element, open) => {
    if (builder.isFull || !isEnough(element, open)) return false
    builder.isFull = true
    around = open.map(({ name }) => name)
    return false
  })
  const end = scanXml(text, builder, Math.min(text.length, limit))
  return builder.isFull ? { root: builder.closeAll(), text, end, around } : undefined
}

/** The text of a part. */
export function decodeXml(bytes: Uint8Array): string {
  return new TextDecoder(charsetOfXml(bytes)).decode(bytes)
}

/** For those who search in the bytes themselves. */
export function inUtf8(bytes: Uint8Array): Uint8Array {
  if (charsetOfXml(bytes) === 'utf-8') return bytes
  // Its first line still names the former character set.
  return new TextEncoder().encode(decodeXml(bytes).replace(/^\s*<\?[^>]*>/, ''))
}
