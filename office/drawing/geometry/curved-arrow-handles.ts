import type { AdjustHandler } from './adjust-handles.ts'
import { type Drag, handleAngle, type Measure, sets } from './adjust-value-setters.ts'
import { whole, wholeTurn } from './guides.ts'

/**
 * The first two handles of a curved arrow lie on the base of its head. Where that is depends on the thickness t of the
 * shaft, the width a of the head, and its length, which says how much is left of the curve at the base (`depth`). Along
 * the base, with m for the middle of the box, the preset has them at
 *
 *     (1 + depth) · (m − (t + a) / 4)                 (plus t in upright arrows)
 *     (1 + depth) · (m − (t + a) / 4) − (a − t) / 2
 *
 * The measures below solve the first for t and the second for a.
 */
export function curvedArrow(pose: 'upright' | 'lying', length: Measure): AdjustHandler[] {
  const isUpright = pose === 'upright'
  const measure = ({ x, y, w, h, data }: Drag, other: 'thickness' | 'headWidth') => {
    const [position, middle, side] = isUpright ? [x, w / 2, h] : [y, h / 2, w]
    const quarter = (other === 'thickness' ? data.th! : data.aw!) / 4
    const depth = Math.sqrt(side ** 2 - data.ah! ** 2) / side
    return { fromMiddle: position - middle, quarter, depth, sunk: depth * (middle - quarter) }
  }
  const thickness: Measure = drag => {
    const { fromMiddle, quarter, depth, sunk } = measure(drag, 'headWidth')
    const share = isUpright ? (3 - depth) / 4 : (-1 - depth) / 4
    return (whole * (fromMiddle + quarter - sunk)) / (share * drag.ss)
  }
  const headWidth: Measure = drag => {
    const { fromMiddle, quarter, depth, sunk } = measure(drag, 'thickness')
    return (whole * (fromMiddle - quarter - sunk)) / (((-3 - depth) / 4) * drag.ss)
  }
  return [
    // Upright ones may be thicker than their head.
    sets('adj1', thickness, 0, ({ data }) => Math.max(data.a1!, data.a2!)),
    sets('adj2', headWidth, 0, 'maxAdj2'),
    sets('adj3', length, 0, 'maxAdj3'),
  ]
}

/** Without any width the head has no angles, and the circular arrow no outline. */
export const leastHeadWidth = 1e-10

/** The angle from the arrow's end to its tip; negative where the pointer is nearer to no head at all than to the longest. */
export const circularHeadLength: Measure = ({ x, y, data }) => {
  const { enAng = NaN, maxAng = NaN } = data
  const turn = (handleAngle(x, y, data) - enAng + wholeTurn) % wholeTurn
  return turn > (wholeTurn + maxAng) / 2 ? turn - wholeTurn : turn
}
