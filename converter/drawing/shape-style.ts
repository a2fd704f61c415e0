import { localChild, localName } from '../xml/local-name.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { type ColorSource, readColor } from './color/read-color.ts'
import { coverTexture } from './cover-texture.ts'
import { type DrawingSource, sourceOfStyle } from './drawing-source.ts'
import type { Fill, Line, ShapeFigure } from './figure.ts'
import { findFill, readFill } from './read-fill.ts'
import { turnedLike } from './read-gradient.ts'
import { readLine } from './read-line.ts'
import { readReflection } from './read-reflection.ts'
import { readInnerShadow, readShadow, readSoftEdge } from './read-shadow.ts'
import { readInteger } from './read-values.ts'
import { themeFill } from './theme.ts'

/** How a shape is painted: by its own properties, else by the theme's styles that it names. */
export interface ShapePaint
  extends Pick<
    ShapeFigure,
    'fill' | 'line' | 'shadow' | 'reflection' | 'softEdge' | 'innerShadow'
  > {
  /** "#rrggbb" of texts that name no colour */
  readonly textColor?: string
  /** of texts that name no font */
  readonly textFont?: string
}

export function readShapePaint(
  properties: XmlElement | undefined,
  style: XmlElement | undefined,
  source: DrawingSource,
  groupFill?: Fill,
): ShapePaint {
  const { theme } = source
  const ownFill = findFill(properties)
  const fillStyle = readReference(style, 'fillRef', number => themeFill(theme, number), source)
  const lineStyle = findThemeLine(style, source)
  const effectStyle = readReference(
    style,
    'effectRef',
    number => theme.effectStyles?.[number - 1],
    source,
  )
  const ownEffects = localChild(properties, 'effectLst')
  const effects = ownEffects ?? localChild(effectStyle.element, 'effectLst')
  const effectSource = ownEffects ? source : effectStyle.source
  const bareFill =
    ownFill && !hasNoColors(ownFill)
      ? readFill(ownFill, source, groupFill)
      : turnedLike(readFill(fillStyle.element, fillStyle.source), ownFill)
  const fill = coverTexture(bareFill, effects, effectSource)
  return {
    fill,
    line: readLine(localChild(properties, 'ln'), lineStyle.source, lineStyle.element),
    shadow: readShadow(effects, effectSource),
    reflection: readReflection(effects),
    // A figure that has only an outline would fade altogether.
    softEdge: fill && readSoftEdge(effects),
    innerShadow: fill && readInnerShadow(effects, effectSource),
    textColor: readColor(localChild(style, 'fontRef'), source)?.color,
    textFont: readStyleFont(style, source),
  }
}

/** The theme's fill that an element such as `a:fillRef` names by its number, in the colour that it is used with. */
export function readThemeFill(reference: XmlElement, source: DrawingSource): Fill {
  const style = themeFill(source.theme, readInteger(reference.attributes.idx))
  return readFill(style, sourceOfStyle(source, readColor(reference, source)))
}

/** The line that an `a:lnRef` of `style` names. */
export function readThemeLine(
  style: XmlElement | undefined,
  source: DrawingSource,
): Line | undefined {
  const line = findThemeLine(style, source)
  return readLine(line.element, line.source)
}

/** The theme has one font for headings and one for all other texts. */
export function readStyleFont(
  style: XmlElement | undefined,
  { theme }: ColorSource,
): string | undefined {
  const name = localChild(style, 'fontRef')?.attributes.idx
  if (name === 'major') return theme.majorFonts.latin
  return name === 'minor' ? theme.minorFonts.latin : undefined
}

/** A gradient without colours only says in which direction those of the style run. */
const hasNoColors = (fill: XmlElement) =>
  localName(fill) === 'gradFill' && !localChild(fill, 'gsLst')

const findThemeLine = (style: XmlElement | undefined, source: DrawingSource) =>
  readReference(style, 'lnRef', number => source.theme.lineStyles?.[number - 1], source)

/** The theme's style that a reference names by number, 0 for none, and the colour it is used with. */
function readReference(
  style: XmlElement | undefined,
  name: string,
  styleOf: (number: number) => XmlElement | undefined,
  source: DrawingSource,
): { element?: XmlElement; source: DrawingSource } {
  const reference = localChild(style, name)
  return {
    element: styleOf(readInteger(reference?.attributes.idx)),
    source: sourceOfStyle(source, readColor(reference, source)),
  }
}
