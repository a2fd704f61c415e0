import { combined, type Matrix } from '../matrix.ts'
import { type Box, readMatrix, transformed } from './box.ts'
import { hasStyle, idsIn, isLayer, styleOf } from './element-styles.ts'
import { type Lengths, lengthOf, readLengths, unitsOf } from './lengths.ts'
import type { Outline } from './outline-pen.ts'
import type { SvgElement } from './svg-element.ts'
import { type Plane, viewBoxOf, viewWithin } from './view-box.ts'

/** What elements take over from those around them, as far as it matters for the time they take. */
export interface Surroundings extends Plane {
  /** ids of what areas and lines are painted with, and of what marks the corners */
  readonly fill: string | undefined
  readonly stroke: string | undefined
  readonly markers: readonly string[]
  /** how many dashes and gaps follow each other until they begin again, and how long they are together */
  readonly dashes: { readonly count: number; readonly length: number }
  readonly isFilled: boolean
  readonly isStroked: boolean
  /** user units, as the font's size */
  readonly strokeWidth: number
  readonly fontSize: number
  /**
   * By how many times effects on an element, such as a mask, take longer than alone: the sum of `layeringOf` for it and all
   * elements around it. Less than 1 counts as 1 (`painting-cost.ts`).
   */
  readonly layering: number
}

const unknown = Number.NaN
export const unknownMatrix: Matrix = [unknown, unknown, unknown, unknown, unknown, unknown]

/**
 * What an element adds to `layering`, as browsers were measured: a group that is drawn for itself and then laid over the
 * others, and one that a filter or mask changes before that.
 */
const layeringOf = { group: 0.25, effect: 1 } as const

/** For what stands directly in the outermost element, which gives the size of the whole. */
export function withinRoot(root: SvgElement): Surroundings {
  const [, , viewWidth = 300, viewHeight = 150] = viewBoxOf(root.attributes) ?? []
  // Without a size, the drawing is as large as what it shows, or as browsers make it.
  const [width = 0, height = 0] = ['width', 'height'].map((key, index) => {
    return lengthOf(root.attributes.get(key) ?? '') || (index === 0 ? viewWidth : viewHeight)
  })
  const size = new Map([
    ['width', `${width}`],
    ['height', `${height}`],
  ])
  const whole = { matrix: [1 / width, 0, 0, 1 / height, 0, 0], view: { width, height } } as const
  return {
    ...viewWithin(root, size, whole),
    fill: undefined,
    stroke: undefined,
    markers: [],
    dashes: { count: 0, length: 0 },
    isFilled: true,
    isStroked: false,
    strokeWidth: 1,
    fontSize: 16,
    layering: 0,
  }
}

/** For an element and what stands in it. `outer` are those of the element around it. */
export function within(element: SvgElement, outer: Surroundings): Surroundings {
  const { attributes, style } = element
  if (attributes.size === 0 && style.size === 0) return outer
  const markers = ['marker', 'marker-start', 'marker-mid', 'marker-end'].flatMap(property => {
    return idsIn(element, property)
  })
  const fill = styleOf(element, 'fill')
  const stroke = styleOf(element, 'stroke')
  const fontSize = fontSizeOf(element, outer.fontSize)
  const { transform, strokeWidth, dashes } = ownOf(element)
  const toUnits = (lengths: Lengths) => unitsOf(lengths, fontSize, outer.view)
  return {
    matrix: transform ? combined(outer.matrix, transform) : outer.matrix,
    view: outer.view,
    fill: paintOf(element, 'fill', outer.fill),
    stroke: paintOf(element, 'stroke', outer.stroke),
    markers: markers.length > 0 ? markers : outer.markers,
    dashes: dashes ? { count: dashes.count, length: toUnits(dashes) } : outer.dashes,
    isFilled: fill === undefined ? outer.isFilled : fill !== 'none',
    isStroked: stroke === undefined ? outer.isStroked : stroke !== 'none',
    strokeWidth: strokeWidth ? toUnits(strokeWidth) : outer.strokeWidth,
    fontSize,
    layering:
      outer.layering +
      (isLayer(element) || hasStyle(element, 'clip-path') ? layeringOf.group : 0) +
      (hasStyle(element, 'filter') || hasStyle(element, 'mask') ? layeringOf.effect : 0),
  }
}

/**
 * The units in "translate(5px)" or "rotate(45deg)". They are left out, as `readMatrix` takes numbers alone: lengths only move
 * something, and don't change its size.
 */
const unitsOfStyles = /(?<=\d)[a-z]+(?=[\s,)])/gi

function transformOf(element: SvgElement): Matrix | undefined {
  const styled = element.style.get('transform')?.replace(unitsOfStyles, '')
  const transform = styled ?? element.attributes.get('transform')
  if (transform === undefined) return undefined
  const matrix = readMatrix(transform) ?? unknownMatrix
  if (styled === undefined && !hasStyle(element, 'transform-origin')) return matrix
  // Where the element is then, only browsers can tell. How large it is doesn't depend on that.
  const [a, b, c, d] = matrix
  return [a, b, c, d, unknown, unknown]
}

/** What an element says itself */
interface Own {
  readonly transform: Matrix | undefined
  readonly strokeWidth: Lengths | undefined
  readonly dashes: Lengths | undefined
}

/** Each is read once, however often the element is used: long ones would take seconds. */
const known = new WeakMap<SvgElement, Own>()

function ownOf(element: SvgElement): Own {
  let own = known.get(element)
  if (!own) {
    const lengths = (property: string) => {
      const text = styleOf(element, property) ?? ''
      return /\d|none/i.test(text) ? readLengths(text) : undefined
    }
    own = {
      transform: transformOf(element),
      strokeWidth: lengths('stroke-width'),
      dashes: lengths('stroke-dasharray'),
    }
    known.set(element, own)
  }
  return own
}

/** A paint that surely takes the place of the one around */
const ownColor =
  /^(?:none|black|white|#[\da-f]{3}|#[\da-f]{6}|rgb\(\s*\d+\s*,\s*\d+\s*,\s*\d+\s*\))$/i

function paintOf(element: SvgElement, property: 'fill' | 'stroke', outer: string | undefined) {
  const [id] = idsIn(element, property)
  if (id !== undefined || outer === undefined) return id
  return ownColor.test(styleOf(element, property) ?? '') ? undefined : outer
}

/** The size in "700 12px Arial", and not the weight: only a size that stands alone may have no unit. */
const sizeInFont = /(?:^|\s)([\d.]+)(em|%|[a-z]+|\s*$)/i

function fontSizeOf(element: SvgElement, outer: number): number {
  const size = styleOf(element, 'font-size') ?? element.style.get('font')
  if (size === undefined) return outer
  const [, value = '', unit = ''] = sizeInFont.exec(size) ?? []
  if (unit === 'em') return Number(value) * outer
  return unit === '%' ? (Number(value) * outer) / 100 : lengthOf(value + unit)
}

/** Where a shape is in the whole drawing, with its line. */
export function placeOf(outline: Outline, { matrix, isStroked, strokeWidth }: Surroundings): Box {
  const { left, top, right, bottom } = outline.box
  // Lines reach over corners by as much as they are wide, or more.
  const reach = isStroked ? 2 * strokeWidth : 0
  const box = { left: left - reach, top: top - reach, right: right + reach, bottom: bottom + reach }
  return transformed(box, matrix)
}
