/*
 * Turns brushes into what SVG fills and strokes name. A plain colour is its own paint, while
 * patterns, pictures and gradients are defined in the drawing and named by what `define` returns.
 * Such a definition is kept for each pair of brush object and matrix, so painting again with both
 * unchanged adds nothing to the drawing.
 */
import { combined, type Matrix } from '#common/matrix.ts'
import type { PaintColor } from '../../../drawing/color/paint-color.ts'
import { drawPattern } from '../../../drawing/picture/draw-pattern.ts'
import { short, writeMatrix } from '../outline.ts'
import type { SvgDrawing } from '../svg-drawing.ts'
import type { GradientBrush, PlusBrush } from './plus-brush.ts'

/** What a "fill" or "stroke" says. */
export interface Ink {
  readonly paint: string
  readonly opacity: number
}

/** The brushes that a drawing was painted with. */
export class Inks {
  readonly #drawing: SvgDrawing
  /** by brush, then by the units that it was used with */
  readonly #known = new WeakMap<PlusBrush, Map<string, Ink>>()

  constructor(drawing: SvgDrawing) {
    this.#drawing = drawing
  }

  inkOf(brush: PlusBrush, units: Matrix): Ink {
    if ('color' in brush) return { paint: brush.color, opacity: brush.opacity }
    // Brushes are told apart by identity: two with equal contents get definitions of their own.
    const inks = this.#known.get(brush) ?? new Map<string, Ink>()
    this.#known.set(brush, inks)
    // Compares matrices by their numbers: another array of 2, 0, 0, 2, 0, 0 finds the same ink.
    const key = units.join()
    // Opacity is 1 here because gradient stops carry their own; a colour's opacity is returned
    // above.
    const ink = inks.get(key) ?? { paint: defineBrush(brush, units, this.#drawing), opacity: 1 }
    inks.set(key, ink)
    return ink
  }
}

function defineBrush(
  brush: Exclude<PlusBrush, PaintColor>,
  units: Matrix,
  drawing: SvgDrawing,
): string {
  if ('pattern' in brush) {
    const pattern = { kind: 'pattern', name: brush.pattern, ...brush } as const
    return drawing.define(id => drawPattern(pattern, id))
  }
  // The brush's own matrix applies first, then `units` takes the result to the device.
  const matrix = brush.matrix ? combined(units, brush.matrix) : units
  const transform = writeMatrix(matrix)
  if ('picture' in brush) {
    const { width, height } = brush.picture
    const picture = drawing.usePicture(brush.picture)
    return drawing.define(
      id =>
        `<pattern id="${id}" width="${width}" height="${height}" patternUnits="userSpaceOnUse" patternTransform="${transform}">${picture}</pattern>`,
    )
  }
  const [name, place] = gradientPlace(brush)
  const stops = brush.stops.map(({ at, color, opacity }) => {
    return `<stop offset="${short(at)}" stop-color="${color}" stop-opacity="${short(opacity)}"/>`
  })
  return drawing.define(
    id =>
      `<${name} id="${id}" gradientUnits="userSpaceOnUse" ${place} spreadMethod="${brush.spread}" gradientTransform="${transform}">${stops.join('')}</${name}>`,
  )
}

/** The gradient's element, and what that says of where the colours lie. */
function gradientPlace({ place }: GradientBrush): readonly [name: string, attributes: string] {
  if ('radius' in place) {
    const { center, radius } = place
    const circle = `cx="${short(center.x)}" cy="${short(center.y)}" r="${short(radius)}"`
    return ['radialGradient', circle]
  }
  // Colours change only along x; `gradientTransform` gives the line any slant.
  return ['linearGradient', `x1="${short(place.left)}" x2="${short(place.right)}" y1="0" y2="0"`]
}
