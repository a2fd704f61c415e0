import { noFill, noLine } from '../../../drawing/color/no-paint.ts'
import { solidFill } from '../../../drawing/color/solid-fill.ts'
import { emuFromPt, emuPerPx, shareUnit, unitsFromShare } from '../../../drawing/units.ts'
import { round } from '../../../round.ts'
import { makeElement } from '../../../xml/make-element.ts'
import type { XmlElement } from '../../../xml/xml-element.ts'
import { readColor, readEmu, readLineWidth, readPt, readShare } from '../../lengths.ts'
import type { OdfStyles } from '../../odf-styles.ts'
import type { Properties } from '../../properties.ts'
import { readViewBox, type ViewBox } from '../geometry/outline-path.ts'
import { usualColors } from '../usual-drawing-look.ts'
import type { Painted } from './fill.ts'
import { readPart } from './gradient-stops.ts'

export function makeLine(properties: Properties, styles: OdfStyles, painted: Painted): XmlElement {
  const get = (name: string) => properties.get(name)
  const kind = get('draw:stroke') ?? (painted === 'shape' ? 'solid' : undefined)
  if (kind === undefined) return makeBorder('a:ln', get('frame:border') ?? get('frame:border-top'))
  if (kind === 'none') return noLine
  const width = readEmu(get('svg:stroke-width')) ?? 0
  const color = readColor(get('svg:stroke-color')) ?? usualColors.line
  const dash = kind === 'dash' && styles.find('draw:stroke-dash', get('draw:stroke-dash'))
  const cap = caps.get(get('svg:stroke-linecap') ?? '')
  const join = joins.get(get('draw:stroke-linejoin') ?? '')
  return makeElement('a:ln', { w: width, cap }, [
    solidFill(color, readPart(get('svg:stroke-opacity'), 1)),
    dash ? makeDashes(dash, width, cap !== undefined) : undefined,
    join ? makeElement(join) : undefined,
    makeEnd('start', 'a:headEnd', properties, styles),
    makeEnd('end', 'a:tailEnd', properties, styles),
  ])
}

const caps: ReadonlyMap<string, string> = new Map([
  ['round', 'rnd'],
  ['square', 'sq'],
])

const joins: ReadonlyMap<string, string> = new Map([
  ['miter', 'a:miter'],
  ['bevel', 'a:bevel'],
])

/** The line around a frame of text or at the side of a cell: "0.5pt solid #000000". */
export function makeBorder(name: string, text = 'none'): XmlElement {
  const width = emuFromPt(readLineWidth(text) ?? 0)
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
/** in widths of the line */
const longestStroke = 1000

function makeDashes({ attributes }: XmlElement, lineWidth: number, hasCaps: boolean): XmlElement {
  const width = Math.max(lineWidth, emuPerPx)
  // A length is absolute ("2pt") or a share of the line's width ("200%").
  const length = (name: string, usual: number) => {
    const text = attributes[name]
    const share = readShare(text) ?? (readEmu(text) ?? Number.NaN) / width
    return unitsFromShare(share > 0 ? Math.min(share, longestStroke) : usual)
  }
  // In OpenDocument files caps reach into the gaps, in modern ones they are part of the strokes.
  const reach = hasCaps ? shareUnit : 0
  const gap = Math.max(0, length('draw:distance', 1) - reach)
  const strokes = ['draw:dots1', 'draw:dots2'].flatMap(name => {
    const count = Math.min(Number(attributes[name] ?? 0) || 0, mostStrokes)
    const stroke = makeElement('a:ds', { d: length(`${name}-length`, 1) + reach, sp: gap })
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

/** pt. The heads of thinner lines are as large as those of this one. */
const leastLineWidth = 2
/** pt of heads that don't say how wide they are */
const usualWidth = 8
/** of most heads */
const usualShape: ViewBox = { left: 0, top: 0, width: 20, height: 30 }

/** An arrow head. Modern files know three sizes by name; ours has numbers there, in widths of the line. */
function makeEnd(
  end: 'start' | 'end',
  name: string,
  properties: Properties,
  styles: OdfStyles,
): XmlElement | undefined {
  const marker = properties.get(`draw:marker-${end}`)
  if (!marker) return undefined
  const lineWidth = readPt(properties.get('svg:stroke-width')) ?? 0
  const w =
    (readPt(properties.get(`draw:marker-${end}-width`)) ?? usualWidth) /
    Math.max(lineWidth, leastLineWidth)
  const shape =
    readViewBox(styles.find('draw:marker', marker)?.attributes['svg:viewBox']) ?? usualShape
  // No other head is so flat.
  const isBar = shape.width > 4 * shape.height
  const type = isBar ? 'bar' : (heads.find(([word]) => word.test(marker))?.[1] ?? 'triangle')
  const len = isBar || type === 'triangle' ? (w * shape.height) / (shape.width || 1) : w
  return makeElement(name, { type, w: round(w), len: round(len) })
}
