import { readPlainColor } from '../../drawing/color/read-color.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { unseenColor } from '../css-border.ts'
import { type CssSide, readCssLength } from '../css-length.ts'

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
const usualWidth = readCssLength(widths.get('medium')) ?? 0
/** Eighths of a point: the range of a line's width in Word files */
const [thinnest, thickest] = [2, 96]

/** The line that a style sheet draws at a side, `distance` pt from the text. Undefined where it says nothing of it. */
export function readHtmlBorder(
  css: ReadonlyMap<string, string>,
  side: CssSide,
  distance = 0,
): XmlElement | undefined {
  const partOf = (part: 'style' | 'width' | 'color') => css.get(`border-${side}-${part}`)
  const kind = kinds.get(partOf('style') ?? '')
  if (!kind) return undefined
  const said = partOf('width') ?? ''
  const width = readCssLength(widths.get(said) ?? said) ?? usualWidth
  const isSeen = kind !== 'nil' && width > 0 && partOf('color') !== unseenColor
  const size = Math.max(thinnest, Math.min(Math.round((width * 8) / 20), thickest))
  const color = readPlainColor(partOf('color'))?.slice(1) ?? 'auto'
  const look = { 'w:sz': size, 'w:space': distance, 'w:color': color }
  return makeElement(`w:${side}`, isSeen ? { 'w:val': kind, ...look } : { 'w:val': 'nil' })
}
