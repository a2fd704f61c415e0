import { round } from '../../round.ts'
import type { PaintColor } from '../color/paint-color.ts'
import type { Box, Shadow, ShapeFigure } from '../figure.ts'
import { shadowDistance } from '../shadow-distance.ts'
import type { DrawnArea } from './drawn-area.ts'

/** A shadow and where it falls, in px */
interface Throw extends PaintColor {
  /** from the figure to its shadow */
  readonly x: number
  readonly y: number
  /** by how much the shadow is larger at each side */
  readonly growth: { readonly x: number; readonly y: number }
  /** how far the edge fades, inwards as well as outwards */
  readonly blur: number
}

function readThrow({ shadow, box, fill, line }: ShapeFigure): Throw | undefined {
  if (!shadow || !(fill || line)) return undefined
  const { color, opacity, blur, growth = 0, turns } = shadow
  const grow = (side: keyof Pick<Box, 'width' | 'height'>) => (growth * Math.abs(box[side])) / 2
  return {
    color,
    opacity,
    ...shadowDistance(shadow, turns ? box.deg : 0),
    growth: { x: grow('width'), y: grow('height') },
    blur,
  }
}

/** What a figure covers together with its shadow. */
export function withShadow(area: DrawnArea, figure: ShapeFigure): DrawnArea {
  const thrown = readThrow(figure)
  if (!thrown) return area
  const { x, y, blur, growth } = thrown
  const [wide, high] = [blur + growth.x, blur + growth.y]
  return {
    left: area.left - Math.max(0, wide - x),
    top: area.top - Math.max(0, high - y),
    right: area.right + Math.max(0, wide + x),
    bottom: area.bottom + Math.max(0, high + y),
  }
}

/** With the figures that cast them, or "alone". */
export type DrawnShadows = true | 'alone'

/** Puts the shadow behind a drawn figure, or in its place. The area is that of both. */
export function castShadow(
  drawn: string,
  figure: ShapeFigure,
  { left, top, right, bottom }: DrawnArea,
  id: string,
  shadows: DrawnShadows,
): string {
  const thrown = readThrow(figure)
  if (!thrown) return drawn
  const { color, opacity, x, y, blur, growth } = thrown
  const grow =
    growth.x || growth.y
      ? `<feMorphology in="SourceAlpha" operator="dilate" radius="${round(growth.x)} ${round(growth.y)}"/>`
      : ''
  const shape = grow ? '' : 'in="SourceAlpha" '
  const figureOver =
    shadows === 'alone' ? '' : '<feMerge><feMergeNode/><feMergeNode in="SourceGraphic"/></feMerge>'
  const effects = `${grow}<feGaussianBlur ${shape}stdDeviation="${round(blur / 2)}"/><feOffset dx="${round(x)}" dy="${round(y)}" result="s"/><feFlood flood-color="${color}" flood-opacity="${round(opacity)}"/><feComposite in2="s" operator="in"/>${figureOver}`
  const area = `x="${round(left)}" y="${round(top)}" width="${round(right - left)}" height="${round(bottom - top)}"`
  return `<filter id="${id}" filterUnits="userSpaceOnUse" ${area} color-interpolation-filters="sRGB">${effects}</filter><g filter="url(#${id})">${drawn}</g>`
}

/**
 * The shadow that an edge throws inwards: what a blurred copy of the inside leaves free when it moves off that edge.
 */
export function drawInnerShadow(
  { color, opacity, distance, deg, blur }: Shadow,
  inside: string,
  id: string,
): string {
  const { x, y } = shadowDistance({ deg, distance })
  const [dx, dy] = [round(-x), round(-y)]
  return (
    `<filter id="${id}" color-interpolation-filters="sRGB"><feOffset dx="${dx}" dy="${dy}"/>` +
    `<feGaussianBlur stdDeviation="${round(blur / 2)}" result="b"/><feFlood flood-color="${color}" flood-opacity="${opacity}"/>` +
    '<feComposite operator="out" in2="b"/><feComposite operator="in" in2="SourceAlpha"/></filter>' +
    `<g fill="#000" stroke="none" filter="url(#${id})">${inside}</g>`
  )
}
