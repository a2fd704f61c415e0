import {
  getSvgGeometryInfo,
  resolveConnectionPoint,
} from '#office/drawing/geometry/connection-point.ts'
import { MatrixUtil } from '#office/drawing/math/matrix-util.ts'
import type { MutablePoint, Point } from '#office/drawing/math/point.ts'
import type { TransformRecord } from '#office/drawing/math/transform-record.ts'
import { TransformUtil } from '#office/drawing/math/transform-util.ts'
import type { TransformDeltaMap } from '#office/model/maps/transform-delta-map.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { PlacedObject } from '#office/model/selection/placed-object.ts'
import { floatingState } from '#office/presentation/floating/floating-state.ts'
import type { AbstractSlideNode } from '#office/presentation/slides/abstract-slide-node.ts'
import { SlidePath } from '#office/presentation/slides/slide-path.ts'
import { applyTransforms, type TransformMap } from './apply-transforms.ts'
import { type ConnectionEnd, getLineConnectionEnd } from './connection-end.ts'
import { fitObjectGroups } from './fit-groups.ts'

/** The two ends of a line, and which of them stays because only the other one has moved away. */
interface LooseLine extends PlacedObject {
  readonly start: ConnectionEnd | undefined
  readonly end: ConnectionEnd | undefined
  readonly fixedEnd: 'none' | 'start' | 'end'
}

/**
 * After a change of the object at the position: lines stay tied to what moved, and the groups around all
 * that moved enclose it. `deltas` takes in what `fitObjectGroups` notes of these.
 */
export function rerouteConnectors($changed: ResolvedPos, deltas: TransformDeltaMap): RootNode {
  const doc = $changed.root as RootNode
  const slide = SlidePath.getAbstractSlideData($changed)
  const objects = slide ? listObjects(slide.node as AbstractSlideNode, slide.pos + 1) : []
  const transforms: TransformMap = new Map()
  for (const line of findLooseLines(objects, $changed.pos)) {
    const place = routeLine(line)
    if (!place) continue
    const { parent_transform: parent, parent_transform_matrix: matrix } = floatingState(line.node)
    transforms.set(line.pos, TransformUtil.split(parent, place, matrix))
  }
  const positions = [$changed.pos, ...transforms.keys()]
  return fitObjectGroups(applyTransforms(doc, transforms), positions, deltas)
}

function listObjects(slide: AbstractSlideNode, start: number): readonly PlacedObject[] {
  const objects: PlacedObject[] = []
  slide.forEachFloating((node, offset) => void objects.push({ node, pos: start + offset }))
  return objects
}

function findLooseLines(
  objects: readonly PlacedObject[],
  changedPos: number,
): readonly LooseLine[] {
  const byId = new Map(objects.map(object => [String(object.node.attrs.id ?? ''), object]))
  const changed = objects.find(({ pos }) => pos === changedPos)
  /** The changed object moves as a whole, with all that is in it. */
  const hasMoved = ({ pos }: PlacedObject) =>
    changed !== undefined && pos >= changedPos && pos < changedPos + changed.node.nodeSize

  return objects.flatMap(line => {
    if (!line.node.is('LineBox')) return []
    const start = getLineConnectionEnd(line.node, byId, true)
    const end = getLineConnectionEnd(line.node, byId, false)
    const isLoose = (tie: ConnectionEnd | undefined) =>
      tie !== undefined && hasMoved(tie) !== hasMoved(line)
    const loose = { start: isLoose(start), end: isLoose(end) }
    if (!loose.start && !loose.end) return []
    return [{ ...line, start, end, fixedEnd: findFixedEnd(loose, hasMoved(line)) }]
  })
}

function findFixedEnd(
  loose: { readonly start: boolean; readonly end: boolean },
  hasLineMoved: boolean,
): LooseLine['fixedEnd'] {
  if (loose.start && loose.end) return 'none'
  const [looseEnd, otherEnd] = loose.start
    ? (['start', 'end'] as const)
    : (['end', 'start'] as const)
  // If the line has moved, the object at its loose end has stayed, and holds that end. Else that object has moved, and takes
  // the end along.
  return hasLineMoved ? looseEnd : otherEnd
}

/** The line's new place on the slide; nothing when it isn't tied to any point. */
function routeLine({ node, start, end, fixedEnd }: LooseLine): TransformRecord | undefined {
  const { transform: place, transform_matrix: matrix } = floatingState(node)
  const from = findPoint(start)
  const to = findPoint(end)
  if (!place || !matrix) return undefined
  if (from && to) {
    const isBent = (getSvgGeometryInfo(node)?.getPresetName() ?? 'line') !== 'line'
    const ends = isBent ? keepApart(from, to, fixedEnd) : { from, to }
    const frame = MatrixUtil.reverse(matrix)
    const a = MatrixUtil.apply({ ...ends.from }, frame)
    const b = MatrixUtil.apply({ ...ends.to }, frame)
    const span = { left: a.x, top: a.y, width: b.x - a.x, height: b.y - a.y, deg: 0, skewY: 0 }
    return TransformUtil.merge(place, span, matrix)
  }
  if (from) return moveTo(place, TransformUtil.getTopLeftPos(place, matrix), from)
  return to ? moveTo(place, TransformUtil.getBottomRightPos(place, matrix), to) : undefined
}

function findPoint(end: ConnectionEnd | undefined): Point | null {
  const geometryInfo = end && getSvgGeometryInfo(end.node)
  return geometryInfo ? resolveConnectionPoint({ cxnIndex: end.cxnIndex, geometryInfo }) : null
}

function moveTo(place: TransformRecord, from: Point, to: Point): TransformRecord {
  return TransformUtil.translate(place, to.x - from.x, to.y - from.y)
}

/** Has the ends of a bent line at least 1 px apart in both directions: without width or height it couldn't bend. */
function keepApart(
  from: Point,
  to: Point,
  fixedEnd: LooseLine['fixedEnd'],
): { readonly from: Point; readonly to: Point } {
  const moveStart = fixedEnd === 'end'
  const moved: MutablePoint = moveStart ? { ...from } : { ...to }
  const fixed = moveStart ? to : from
  for (const axis of ['x', 'y'] as const) {
    const distance = moved[axis] - fixed[axis]
    if (Math.abs(distance) >= 1) continue
    const side = Math.sign(distance) || (moveStart ? -1 : 1)
    moved[axis] = fixed[axis] + side
  }
  return moveStart ? { from: moved, to } : { from, to: moved }
}
