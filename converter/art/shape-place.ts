import { fullTurn, isLying } from '../drawing/box.ts'
import { option } from './option-numbers.ts'
import type { ArtBox, Shape } from './shape.ts'
import type { ShapeOptions } from './shape-options.ts'

/** Degrees by which a shape is turned clockwise. */
export function turnOf(options: ShapeOptions): number {
  return fullTurn(options.fraction(option.rotation) ?? 0)
}

/**
 * The place that a shape would have upright. Files have the place that it takes up, which is another one when it lies
 * on its side.
 */
export function uprightBox(box: ArtBox, { options }: Pick<Shape, 'options'>): ArtBox {
  if (!isLying(turnOf(options))) return box
  const { left, top, width, height } = box
  const shift = (width - height) / 2
  return { left: left + shift, top: top - shift, width: height, height: width }
}
