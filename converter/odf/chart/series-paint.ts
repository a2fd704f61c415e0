import { solidFill } from '../../drawing/color/solid-fill.ts'
import { makeElement, value } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { makeFill } from '../drawing/paint/fill.ts'
import { makeLine } from '../drawing/paint/line.ts'
import { readColor, readPt } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { overlay, type Properties } from '../properties.ts'
import { blackLines } from './chart-look.ts'
import type { SeriesSource } from './series-source.ts'

/** Without a colour of its own a series has that of its place; pictures can't fill it. */
export function makeAreaPaint(look: Properties, { styles, parts }: SeriesSource): XmlElement[] {
  const hasFill =
    look.get('draw:fill') !== 'bitmap' && (look.has('draw:fill-color') || look.has('draw:fill'))
  const border = makeLine(overlay(blackLines, look), styles, 'shape')
  return [...(hasFill ? [makeFill(withoutHatch(look), styles, parts, 'shape')] : []), border]
}

/** Like `makeAreaPaint`, for a series that is drawn as a line. */
export function makeLinePaint(look: Properties, { styles }: SeriesSource): XmlElement[] {
  const hasLine = look.has('svg:stroke-color') || look.get('draw:stroke') === 'none'
  return hasLine ? [makeLine(look, styles, 'shape')] : []
}

/** Charts show hatches as a plain colour: that of the ground looks more alike than that of the thin lines on it. */
function withoutHatch(look: Properties): Properties {
  const hasGround =
    look.get('draw:fill') === 'hatch' && look.get('draw:fill-hatch-solid') === 'true'
  return hasGround ? overlay(look, new Map([['draw:fill', 'solid']])) : look
}

/** Marks that are to be pictures aren't drawn where the file has none. */
export function hasSymbol(style: string | undefined, styles: OdfStyles): boolean {
  const kind = styles.propertiesOf('chart', style).get('chart:symbol-type') ?? 'none'
  const picture = styles.findIn('chart', style, ['style:chart-properties', 'chart:symbol-image'])
  return kind === 'image' ? picture !== undefined : kind !== 'none'
}

export function makeMarker(look: Properties, isShown: boolean): XmlElement {
  const name = /square|diamond/.exec(look.get('chart:symbol-name') ?? '')?.[0]
  const symbol = isShown ? (name ?? 'circle') : 'none'
  const size = Math.round(readPt(look.get('chart:symbol-width')) ?? 0)
  // Where the line isn't seen, they still have its colour.
  const color = readColor(look.get('svg:stroke-color'))
  return makeElement('c:marker', {}, [
    value('c:symbol', symbol),
    size > 0 ? value('c:size', size) : undefined,
    color ? makeElement('c:spPr', {}, [solidFill(color)]) : undefined,
  ])
}
