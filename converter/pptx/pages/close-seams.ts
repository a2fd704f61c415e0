import type { NodeJson, SlideAttrsJson, TransformJson } from '../../document-json.ts'
import { transformOf } from '../../node-attrs.ts'

/** px. Boxes that are no further apart touch each other. */
const mostGap = 0.3
/** px by which the lower of two boxes reaches under the upper one once their seam is closed */
const overlap = 1
/** px. Lower or narrower boxes stay as they are. */
const leastSide = 2
/** How many boxes that begin or end at the same px each other one is compared with */
const mostAtPlace = 40

type Axis = readonly [start: 'left' | 'top', length: 'width' | 'height']
const across: Axis = ['left', 'width']
const down: Axis = ['top', 'height']

/**
 * Browsers smooth the edges of boxes that end between two points of the screen, so that a thin line of the background would
 * be seen between two boxes that touch. The box that is drawn first is made to reach a little under the other.
 */
export function closeSeams(nodes: readonly NodeJson[]): NodeJson[] {
  const boxes = nodes.map(node => (isPlainBox(node) ? transformOf(node) : undefined))
  const wider = reachUnderOthers(boxes, across, down)
  const higher = reachUnderOthers(wider, down, across)
  return nodes.map((node, at) => {
    if (higher[at] === boxes[at]) return node
    const attrs: SlideAttrsJson<'image_box'> = { ...node.attrs, transform: higher[at]! }
    return { ...node, attrs }
  })
}

/** What fills its box, lets nothing through and has no line around it. */
function isPlainBox(node: NodeJson): boolean {
  const { type, content } = node
  const { deg = 0, width = 0, height = 0 } = transformOf(node) ?? {}
  if (deg !== 0 || width < leastSide || height < leastSide) return false
  const look = (content?.[0]?.attrs ?? {}) as SlideAttrsJson<'shape'>
  if (look.stroke !== false || (look.shape_type ?? 'rect') !== 'rect') return false
  if (type === 'image_box') return content?.[0]?.attrs?.opacity === undefined
  const opacity = (look.fill_config as { 'fill-opacity'?: number } | undefined)?.['fill-opacity']
  return type === 'shape_box' && look.fill === true && (opacity ?? 1) === 1
}

type Boxes = readonly (TransformJson | undefined)[]

/**
 * Lengthens boxes along an axis where a later one, which lies above them, touches their start or end. It has to do so over
 * more than half of their `side` on the other axis.
 */
function reachUnderOthers(boxes: Boxes, [start, length]: Axis, [side, sideLength]: Axis): Boxes {
  // The places of boxes in the list, by the px that they begin or end at.
  const starts = new Map<number, number[]>()
  const ends = new Map<number, number[]>()
  const add = (places: Map<number, number[]>, place: number, at: number) => {
    const found = places.get(Math.round(place)) ?? []
    if (found.length < mostAtPlace) found.push(at)
    places.set(Math.round(place), found)
  }
  for (const [at, box] of boxes.entries()) {
    if (!box) continue
    add(starts, box[start], at)
    add(ends, box[start] + box[length], at)
  }
  return boxes.map((box, at) => {
    if (!box) return box
    const isUnder = (
      places: Map<number, number[]>,
      edge: number,
      edgeOf: (other: TransformJson) => number,
    ) =>
      // Two edges that touch may have been rounded to neighbouring px.
      [-1, 0, 1].some(step =>
        places.get(Math.round(edge) + step)?.some(index => {
          const other = boxes[index]!
          if (index <= at || Math.abs(edgeOf(other) - edge) > mostGap) return false
          const shared =
            Math.min(box[side] + box[sideLength], other[side] + other[sideLength]) -
            Math.max(box[side], other[side])
          return shared > box[sideLength] / 2
        }),
      )
    const before = isUnder(ends, box[start], other => other[start] + other[length]) ? overlap : 0
    const after = isUnder(starts, box[start] + box[length], other => other[start]) ? overlap : 0
    if (before + after === 0) return box
    return { ...box, [start]: box[start] - before, [length]: box[length] + before + after }
  })
}
