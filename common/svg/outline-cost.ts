import { scaleOf } from '../matrix.ts'
import { svgCosts as costs, svgWidth } from '../painting/costs.ts'
import type { Box } from './box.ts'
import type { Outline } from './outline-pen.ts'
import type { Surroundings } from './surroundings.ts'

/** Fewer corners of a line take no time that counts. */
const fewCorners = 100
/** px of a shape's longer side. With more than one corner in so many, browsers look closer at each point. */
const pxOfCorner = 8
/** px. Lower shapes take no less: the lines in them lie closer together. */
const fewRows = 100

/** px; wider lines are filled like areas */
const wideLine = 1.5

/** From a shape's units to parts of the whole drawing. Where that can't be told, the shape counts as large as that. */
function scaleIn({ matrix }: Surroundings, { box }: Outline): number {
  const scale = scaleOf(matrix)
  if (!Number.isNaN(scale)) return scale
  return 1 / Math.max(box.right - box.left, box.bottom - box.top)
}

/** ms that the line and the corners of a shape take. `box` is where it is in the whole drawing. */
export function outlineCost(outline: Outline, box: Box, place: Surroundings): number {
  const { length, pointCount } = outline
  const across = length * scaleIn(place, outline) || 0
  const width = (box.right - box.left) * svgWidth || svgWidth
  const height = (box.bottom - box.top) * svgWidth || svgWidth
  let cost = across * costs.line
  if (place.isFilled && pointCount > Math.max(width, height) / pxOfCorner) {
    const meetings = (pointCount * across * svgWidth) / Math.max(height, fewRows)
    cost += across * costs.wideLine + meetings * costs.meeting
  }
  if (place.isStroked && isWide(place, outline)) {
    cost += across * costs.wideLine + Math.max(pointCount - fewCorners, 0) * costs.corner
  }
  return cost
}

/** True where that can't be told, too. */
function isWide(place: Surroundings, outline: Outline): boolean {
  return !(place.strokeWidth * scaleIn(place, outline) * svgWidth <= wideLine)
}

/** The length that a shape says it has, and that its dashes go by. Browsers ignore negative ones and what is no number. */
function statedLength(attributes: ReadonlyMap<string, string>): number | undefined {
  const text = attributes.get('pathLength')?.trim() ?? ''
  // `Number` would also take "" and "0x0" for 0.
  const length = /^[-+.\de]+$/i.test(text) ? Number(text) : Number.NaN
  return length >= 0 ? length : undefined
}

/** ms that the dashes of its line take. */
export function dashesCost(
  outline: Outline,
  attributes: ReadonlyMap<string, string>,
  place: Surroundings,
): number {
  if (!place.isStroked) return 0
  const { dashes } = place
  if (dashes.length === 0) return 0
  const known = statedLength(attributes) ?? outline.length
  // A shape whose size isn't known counts as if it went around the whole drawing.
  const length = Number.isNaN(known) ? 4 / scaleIn(place, outline) : known
  // Every other one is a gap.
  const count = ((length / dashes.length) * dashes.count) / 2
  return count * costs.dash + (isWide(place, outline) ? count ** 2 * costs.dashMeeting : 0)
}
