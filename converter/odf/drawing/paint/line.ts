import { makeElement } from '../../../xml/make-element.ts'
import type { XmlElement } from '../../../xml/xml-element.ts'
import { readColor, readEmu, readLineWidth, readPt, readShare } from '../../lengths.ts'
import type { OdfStyles, Properties } from '../../odf-styles.ts'
import { noFill, solidFill } from './fill.ts'

const usualColor = '3465a4'

/** `isShape`: shapes have a line unless they say otherwise, frames have none. */
export function makeLine(properties: Properties, styles: OdfStyles, isShape: boolean): XmlElement {
  const get = (name: string) => properties.get(name)
  const kind = get('draw:stroke') ?? (isShape ? 'solid' : undefined)
  if (kind === undefined) return makeBorder('a:ln', get('frame:border') ?? get('frame:border-top'))
  if (kind === 'none') return makeElement('a:ln', {}, [noFill])
  const width = readEmu(get('svg:stroke-width')) ?? 0
  const opacity = readShare(get('svg:stroke-opacity')) ?? Number(get('svg:stroke-opacity') ?? 1)
  const color = readColor(get('svg:stroke-color')) ?? usualColor
  const dash = kind === 'dash' && styles.find('draw:stroke-dash', get('draw:stroke-dash'))
  return makeElement('a:ln', { w: width }, [
    solidFill(color, Number.isFinite(opacity) ? opacity : 1),
    dash ? makeDashes(dash, width) : undefined,
    makeEnd('start', 'a:headEnd', properties, width),
    makeEnd('end', 'a:tailEnd', properties, width),
  ])
}

/** The line around a frame of text or at the side of a cell: "0.5pt solid #000000". */
export function makeBorder(name: string, text = 'none'): XmlElement {
  const width = Math.round((readLineWidth(text) ?? 0) * 12_700)
  const color = text.split(/\s+/).map(readColor).find(Boolean)
  if (!width) return makeElement(name, {}, [noFill])
  const dash = /dotted|dashed/.exec(text)?.[0]
  return makeElement(name, { w: width }, [
    solidFill(color ?? '000000'),
    dash ? makeElement('a:prstDash', { val: dash === 'dotted' ? 'sysDot' : 'dash' }) : undefined,
  ])
}

/** More strokes than any pattern has */
const mostStrokes = 6

function makeDashes({ attributes }: XmlElement, lineWidth: number): XmlElement {
  const width = Math.max(lineWidth, 9525)
  // Lengths are given, or as shares of the line's width.
  const length = (name: string, usual: number) => {
    const text = attributes[name]
    const share = readShare(text) ?? (readEmu(text) ?? Number.NaN) / width
    return Math.round((share > 0 ? Math.min(share, 1000) : usual) * 100_000)
  }
  const gap = length('draw:distance', 1)
  const strokes = ['draw:dots1', 'draw:dots2'].flatMap(name => {
    const count = Math.min(Number(attributes[name] ?? 0) || 0, mostStrokes)
    const stroke = makeElement('a:ds', { d: length(`${name}-length`, 1), sp: gap })
    return Array.from({ length: count }, () => stroke)
  })
  return makeElement('a:custDash', {}, strokes)
}

/** Files name their arrow heads as their authors' language does; most have one of these words. */
const heads: readonly (readonly [name: RegExp, type: string])[] = [
  [/circle|kreis|cercle|oval|ellipse|dot/i, 'oval'],
  [/diamond|square|raute|quadrat/i, 'diamond'],
  [/line|open|linie/i, 'arrow'],
  [/concave|stealth/i, 'stealth'],
]

function makeEnd(
  end: 'start' | 'end',
  name: string,
  properties: Properties,
  lineWidth: number,
): XmlElement | undefined {
  const marker = properties.get(`draw:marker-${end}`)
  if (!marker) return undefined
  const type = heads.find(([word]) => word.test(marker))?.[1] ?? 'triangle'
  const width = readPt(properties.get(`draw:marker-${end}-width`)) ?? 8
  const widths = width / Math.max(lineWidth / 12_700, 2)
  const size = widths < 2.5 ? 'sm' : widths < 4 ? 'med' : 'lg'
  return makeElement(name, { type, w: size, len: size })
}
