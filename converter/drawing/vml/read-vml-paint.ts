import { pxFromPt } from '#common/css-units.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { gradientDegrees, withFocus } from '../color/older-gradient.ts'
import { mixColors, type PaintColor, toShare } from '../color/paint-color.ts'
import { mostStops } from '../drawing-limits.ts'
import type { DrawingSource } from '../drawing-source.ts'
import type { Fill, Gradient, Line, LineEnd } from '../figure.ts'
import { dashPatterns, makeLine } from '../read-line.ts'
import { readVmlColor } from './read-vml-color.ts'
import { readVmlPicture } from './read-vml-picture.ts'
import { readFraction, readSignedDegrees, readVmlFlag, readVmlLength } from './read-vml-values.ts'

const lineEnds: ReadonlyMap<string, LineEnd> = new Map([
  ['block', 'triangle'],
  ['classic', 'stealth'],
  ['diamond', 'diamond'],
  ['oval', 'oval'],
  ['open', 'arrow'],
])

const dashNames: ReadonlyMap<string, string> = new Map([
  ['shortdash', 'sysDash'],
  ['shortdot', 'sysDot'],
  ['shortdashdot', 'sysDashDot'],
  ['shortdashdotdot', 'sysDashDotDot'],
  ['longdash', 'lgDash'],
  ['longdashdot', 'lgDashDot'],
  ['longdashdotdot', 'lgDashDotDot'],
  ['dashdot', 'dashDot'],
  ['dot', 'dot'],
  ['dash', 'dash'],
  // strokes and gaps in widths of the line, as some files write dots
  ['1 1', 'sysDot'],
])

/** `isFilled` tells whether shapes of its kind are filled, which counts where the shape says nothing. */
export function readVmlFill(shape: XmlElement, source: DrawingSource, isFilled: boolean): Fill {
  const fill = childElement(shape, 'v:fill')
  const attributes = fill?.attributes ?? {}
  if (!readVmlFlag(attributes.on ?? shape.attributes.filled, isFilled)) return undefined
  const { type = 'solid' } = attributes
  if (type === 'frame' || type === 'tile') {
    const picture = readVmlPicture(fill, source)
    if (picture) return picture
  }
  const color = readVmlColor(attributes.color ?? shape.attributes.fillcolor, '#ffffff')
  const opacity = toShare(readFraction(attributes.opacity ?? shape.attributes.opacity, 1))
  const paint: PaintColor = { color, opacity }
  if (type === 'solid' || !attributes.color2) return paint
  const other = {
    color: readVmlColor(attributes.color2, color),
    opacity: toShare(readFraction(attributes['o:opacity2'], opacity)),
  }
  // Patterns are drawn in the mean of their two colours, and so is a gradient where only one colour can be.
  const mixed = mixColors([
    { ...paint, weight: 1 },
    { ...other, weight: 1 },
  ])
  return type.startsWith('gradient')
    ? { ...mixed, blend: readVmlGradient(attributes, paint, other) }
    : mixed
}

function readVmlGradient(
  attributes: XmlElement['attributes'],
  first: PaintColor,
  last: PaintColor,
): Gradient {
  const between = (attributes.colors ?? '').split(';', mostStops).flatMap(stop => {
    const [at, color] = stop.trim().split(/\s+/)
    if (!color) return []
    return [{ at: readFraction(at, 0), color: readVmlColor(color, first.color) }]
  })
  const opacityAt = (at: number) => first.opacity + (last.opacity - first.opacity) * at
  // Most files also list the colours of both ends.
  const colors = [
    ...(between.some(({ at }) => at <= 0) ? [] : [{ ...first, at: 0 }]),
    ...between.map(stop => ({ ...stop, opacity: opacityAt(stop.at) })),
    ...(between.some(({ at }) => at >= 1) ? [] : [{ ...last, at: 1 }]),
  ]
  const stops = withFocus(colors, readFraction(attributes.focus, 0))
  if (attributes.type !== 'gradientRadial') {
    const deg = gradientDegrees(readSignedDegrees(attributes.angle))
    return { kind: 'gradient', stops, deg, isScaled: true }
  }
  const [x, y] = (attributes.focusposition ?? '').split(',')
  const focus = { x: readFraction(x, 0), y: readFraction(y, 0) }
  return { kind: 'gradient', stops, deg: 0, isScaled: true, focus }
}

/** px */
const widestLine = 500

/** `isStroked` tells whether shapes of its kind have a line. */
export function readVmlLine(shape: XmlElement, isStroked: boolean): Line | undefined {
  const stroke = childElement(shape, 'v:stroke')?.attributes ?? {}
  const { attributes } = shape
  if (!readVmlFlag(stroke.on ?? attributes.stroked, isStroked)) return undefined
  const color = readVmlColor(stroke.color ?? attributes.strokecolor, '#000000')
  const opacity = toShare(readFraction(stroke.opacity, 1))
  const width = readVmlLength(stroke.weight ?? attributes.strokeweight ?? '0.75pt')
  return makeLine({ color, opacity }, Math.min(width, widestLine), {
    pattern: dashPatterns.get(dashNames.get(stroke.dashstyle?.toLowerCase() ?? '') ?? ''),
    start: lineEnds.get(stroke.startarrow ?? '') ?? 'none',
    end: lineEnds.get(stroke.endarrow ?? '') ?? 'none',
  })
}

/** 1/8 pt, as texts count their borders */
const usualBorder = 4
const widestBorder = 48

/** Pictures in the lines of older texts have borders of their own kind: the upper one is taken for all sides. */
export function readVmlBorder(shape: XmlElement): Line | undefined {
  const { type = 'none', width } = childElement(shape, 'w10:bordertop')?.attributes ?? {}
  if (type === 'none') return undefined
  const color = readVmlColor(shape.attributes['o:bordertopcolor'], '#000000')
  const eighths = Math.min(Math.max(Number(width) || usualBorder, 1), widestBorder)
  return makeLine({ color, opacity: 1 }, pxFromPt(eighths / 8), { join: 'miter' })
}
