import { normalizeLineBreaks } from '#common/text/line-breaks.ts'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { decodeEntities } from '../../xml/decode-entities.ts'
import { parseXml } from '../../xml/parse-xml.ts'
import { mainNamespace } from '../sheet-xml.ts'
import { unescapeCharacters } from './escaped-characters.ts'
import { type RichText, readText, type TextLook } from './rich-text.ts'

export interface TextSource extends TextLook {
  readonly budget: ReadingBudget
}

/** An element that holds one text and nothing else. */
const plainItem = /^<[^>]*>\s*<(?:\w+:)?t(?:\s[^>]*)?>([^<]*)<\/[^>]*>\s*<\/[^>]*>$/

/** Reads `s:si` or `s:is` as it stands in the file. Most are plain, and need no elements. */
export function readTextXml(xml: string, source: TextSource): string | RichText {
  const plain = plainItem.exec(xml)?.[1]
  if (plain !== undefined) return unescapeCharacters(decodeEntities(normalizeLineBreaks(plain)))
  // Cut out of its part, the element has lost its namespace.
  const prefix = /^<(\w+):/.exec(xml)?.[1]
  const declaration = prefix ? `xmlns:${prefix}` : 'xmlns'
  try {
    const [item] = parseXml(
      `<a ${declaration}="${mainNamespace}">${xml}</a>`,
      source.budget,
    ).children
    return typeof item === 'object' ? readText(item, source) : ''
  } catch {
    // One damaged text among thousands loses its looks, and costs the others nothing.
    return decodeEntities(xml.replace(/<[^<>]*>/g, ''))
  }
}
