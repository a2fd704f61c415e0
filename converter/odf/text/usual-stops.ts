import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { textWidth } from './page-size.ts'
import type { ListPlace } from './paragraph-indents.ts'

/** 2 cm, as programs have it where a file says nothing */
const usualStep = 1134

/** 1/20 pt from one stop to the next where a paragraph sets none */
export const tabStepOf = (styles: OdfStyles): number =>
  readTwips(styles.propertiesOf('paragraph', '').get('style:tab-stop-distance')) ?? usualStep

/**
 * 1/20 pt: where the text behind a number goes that reaches beyond all stops of its own. Usual stops count from `left`, and `own`
 * is the one that a list has for its numbers.
 */
export const stopBeyond = (own: number | undefined, left: number, step: number): number =>
  left + (Math.floor(Math.max(0, (own ?? left) - left) / step) + 1) * step

/** on a line */
const mostStops = 50

/**
 * The properties of a paragraph (`w:pPr`) with the stops that its tabs find where it sets none. They count from its indent
 * here, and from the margin in modern files.
 */
export function withUsualStops(
  properties: XmlElement,
  paragraph: XmlElement,
  styles: OdfStyles,
): XmlElement {
  const left = Number(childElement(properties, 'w:ind')?.attributes['w:left'] ?? 0)
  const step = tabStepOf(styles)
  if (step <= 0 || left % step === 0 || childElement(properties, 'w:tabs')) return properties
  if (!hasTabs(paragraph)) return properties
  const count = Math.min(mostStops, Math.floor((textWidth(styles) - left) / step))
  const stops = Array.from({ length: Math.max(0, count) }, (_, at) =>
    makeElement('w:tab', { 'w:val': 'left', 'w:pos': left + (at + 1) * step }),
  )
  return { ...properties, children: [...properties.children, makeElement('w:tabs', {}, stops)] }
}

const hasTabs = (parent: XmlElement): boolean =>
  elements(parent).some(
    child => child.name === 'text:tab' || (/^text:(?:span|a)$/.test(child.name) && hasTabs(child)),
  )

/**
 * The properties with the usual stop behind a number where the item's lines begin. The list has that stop where it has its own
 * lines begin.
 */
export function withStopOfItem(
  properties: XmlElement,
  list: ListPlace | undefined,
  styles: OdfStyles,
): XmlElement {
  const step = tabStepOf(styles)
  if (!list?.isNumbered || list.isOlder || step <= 0) return properties
  const lefts = [list.indents, childElement(properties, 'w:ind')].map(indents =>
    Number(indents?.attributes['w:left'] ?? 0),
  )
  const [ofList, ofItem] = lefts.map(left => stopBeyond(list.stop, left, step))
  if (ofList === ofItem) return properties
  const stops = [
    makeElement('w:tab', { 'w:val': 'clear', 'w:pos': ofList }),
    makeElement('w:tab', { 'w:val': 'left', 'w:pos': ofItem }),
  ]
  const own = childElement(properties, 'w:tabs')
  const tabs = makeElement('w:tabs', {}, [...stops, ...(own?.children ?? [])])
  return { ...properties, children: [...properties.children.filter(child => child !== own), tabs] }
}
