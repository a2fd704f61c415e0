import { isDefined } from '#common/is-defined.ts'
import { readPlainColor } from '../../drawing/color/read-color.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { type CssSide, readCssLength, wordOfSide } from '../css-length.ts'
import { cssWords } from '../css-words.ts'

const kinds: ReadonlyMap<string, string> = new Map([
  ['none', 'nil'],
  ['hidden', 'nil'],
  ['solid', 'single'],
  ['dashed', 'dashed'],
  ['dotted', 'dotted'],
  ['double', 'double'],
  ['inset', 'single'],
  ['outset', 'single'],
  ['ridge', 'single'],
  ['groove', 'single'],
])
const widths: ReadonlyMap<string, string> = new Map([
  ['thin', '1px'],
  ['medium', '3px'],
  ['thick', '5px'],
])

/** 1/20 pt, of lines that don't say how wide they are */
const usualWidth = readCssLength(widths.get('medium'))
/** Eighths of a point: the range of a line's width in Word files */
const [thinnest, thickest] = [2, 96]

/** Their values may be different ones for each side. */
const ofAllSides: ReadonlySet<string> = new Set(['border-style', 'border-width', 'border-color'])

/** No property of a border has more: a width, a kind and a colour, or one word for each side. */
const mostWords = 4

const unseenColor = 'transparent'

/** The line that a style sheet draws at a side, `distance` pt from the text. Undefined where it says nothing of it. */
export function readHtmlBorder(
  css: ReadonlyMap<string, string>,
  side: CssSide,
  distance = 0,
): XmlElement | undefined {
  const found: { kind?: string; width?: number; color?: string } = {}
  // The last one that says something counts.
  const properties = [
    ...['border', ...ofAllSides, `border-${side}`],
    ...['style', 'width', 'color'].map(part => `border-${side}-${part}`),
  ]
  for (const name of properties) {
    const words = cssWords(css.get(name)).slice(0, mostWords)
    const own = ofAllSides.has(name) ? [wordOfSide(words, side)].filter(isDefined) : words
    for (const word of own) {
      const width = readCssLength(widths.get(word) ?? word)
      if (kinds.has(word)) found.kind = kinds.get(word)
      else if (width !== undefined) found.width = width
      else if (word === unseenColor) found.color = word
      else found.color = readPlainColor(word)?.slice(1) ?? found.color
    }
  }
  const { kind, width = usualWidth ?? 0, color = 'auto' } = found
  if (!kind) return undefined
  const isSeen = kind !== 'nil' && width > 0 && color !== unseenColor
  const size = Math.max(thinnest, Math.min(Math.round((width * 8) / 20), thickest))
  const look = { 'w:sz': size, 'w:space': distance, 'w:color': color }
  return makeElement(`w:${side}`, isSeen ? { 'w:val': kind, ...look } : { 'w:val': 'nil' })
}
