import { cssColor, type PaintColor } from '../../drawing/color/paint-color.ts'
import type { Shadow } from '../../drawing/figure.ts'
import { findFill, readPaint } from '../../drawing/read-fill.ts'
import { readShadow } from '../../drawing/read-shadow.ts'
import { widestEdge } from '../../drawing/text-edge.ts'
import { readTextGradient, type TextGradient } from '../../drawing/text-gradient.ts'
import type { Theme } from '../../drawing/theme.ts'
import { ptFromEmu, shareUnit } from '../../drawing/units.ts'
import { round } from '../../round.ts'
import { withoutPrefix } from '../../xml/without-prefix.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { wholeNumber } from '../property-values.ts'

/**
 * Colours that run into each other. `nearest` is the plain colour that the same style or run sets with them: where text has
 * another plain colour, that was chosen later, and holds instead.
 */
export type LetterGradient = TextGradient & { readonly nearest: string }

/** A line of `width` pt around the letters; undefined colours take an inherited one away. */
export interface LetterEdge {
  readonly color: string | undefined
  readonly width: number
}

/** Both are missing where the file's fill can't be read. */
export function readTextFill(
  property: XmlElement,
  theme: Theme,
): { readonly color?: string; readonly gradient?: LetterGradient | undefined } {
  const found = findFill(property)
  if (!found) return {}
  const fill = asDrawing(found)
  const paint = fill.name === 'a:noFill' ? nothing : readPaint(fill, { theme })
  if (!paint) return {}
  const gradient = readTextGradient(fill, { theme }) ?? seenThrough(paint)
  return { color: paint.color, gradient: gradient && { ...gradient, nearest: paint.color } }
}

const nothing: PaintColor = { color: '#000000', opacity: 0 }

/**
 * A colour that lets the ground shine through, as a gradient from that colour to itself: the engine draws plain colours of
 * letters solid, and only gradients with their opacity. Undefined for a solid colour.
 */
function seenThrough(paint: PaintColor): TextGradient | undefined {
  const color = cssColor(paint)
  return color === paint.color ? undefined : { stops: `${color} 0%,${color} 100%`, deg: 0 }
}

/** pt: a line without a width is as thin as a screen can draw it */
const thinnestEdge = 0.25

export function readEdge(property: XmlElement, theme: Theme): LetterEdge {
  const line = asDrawing(property)
  const width = Math.min(ptFromEmu(wholeNumber(line.attributes.w) ?? 0), widestEdge)
  const color = readPaint(findFill(line), { theme })?.color
  return { color, width: Math.max(round(width), thinnestEdge) }
}

/** Letters are thin: in a blur as wide as their glow, next to nothing of it is seen. */
export function readGlow(property: XmlElement, theme: Theme): Shadow | undefined {
  const glow = readEffect(property, 'a:glow', theme)
  return glow && { ...glow, blur: glow.blur / 2 }
}

export function readEffect(property: XmlElement, name: string, theme: Theme): Shadow | undefined {
  const effect = { ...asDrawing(property), name }
  return readShadow({ name: 'a:effectLst', attributes: {}, children: [effect] }, { theme })
}

/**
 * Text has its own names for the elements that fill shapes, and says of a colour how much is seen through it, not how
 * much it covers.
 */
function asDrawing({ name, attributes, children }: XmlElement): XmlElement {
  const isAlpha = withoutPrefix(name) === 'alpha'
  const entries = Object.entries(attributes).map(([key, value]) => [
    withoutPrefix(key),
    isAlpha ? String(shareUnit - Number(value)) : value,
  ])
  return {
    name: `a:${withoutPrefix(name)}`,
    attributes: Object.fromEntries(entries),
    children: children.map(child => (typeof child === 'string' ? child : asDrawing(child))),
  }
}
