import { type BoundingBox, boxSides } from '#office/drawing/math/bounding-box.ts'
import { BoundingBoxUtil } from '#office/drawing/math/bounding-box-util.ts'
import { MatrixUtil } from '#office/drawing/math/matrix-util.ts'
import { negatePoint } from '#office/drawing/math/point.ts'
import type { TransformRecord } from '#office/drawing/math/transform-record.ts'
import { TransformUtil } from '#office/drawing/math/transform-util.ts'
import type { TransformDeltaMap } from '#office/model/maps/transform-delta-map.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { isNear } from '#office/model/values/numbers.ts'
import { floatingState } from '#office/presentation/floating/floating-state.ts'
import { applyTransforms, type TransformMap } from './apply-transforms.ts'
import { ObjectDelta } from './object-delta.ts'
import { MoveDelta, MoveSizeDelta } from './transform-deltas.ts'

/**
 * Has the groups around the objects at these positions enclose their members again, the inner ones first.
 * Nothing moves on the slide; how groups and members move in what they stand in is noted in `deltas`.
 */
export function fitObjectGroups(
  doc: RootNode,
  positions: readonly number[],
  deltas: TransformDeltaMap,
): RootNode {
  const groups = findGroupsAround(doc, positions)
  const transforms: TransformMap = new Map()
  for (const [pos, group] of [...groups].sort(([a], [b]) => b - a)) {
    fitObjectGroup(deltas, transforms, group, pos)
  }
  return applyTransforms(doc, transforms)
}

function findGroupsAround(doc: RootNode, positions: readonly number[]): ReadonlyMap<number, Node> {
  const groups = new Map<number, Node>()
  for (const position of positions) {
    const $pos = doc.resolve(position)
    for (let { depth } = $pos; depth > 0 && $pos.node(depth).is('ObjectGroup'); depth--) {
      if (groups.has($pos.before(depth))) break
      groups.set($pos.before(depth), $pos.node(depth))
    }
  }
  return groups
}

/**
 * Works out where the group and its members are to lie, and notes it in `transforms`, and in `deltas` how each of them moves.
 * Where `transforms` already has a new place for one of them, it starts from that.
 */
export function fitObjectGroup(
  deltas: TransformDeltaMap,
  transforms: TransformMap,
  group: Node,
  pos: number,
): void {
  const own = group.attrs.transform as TransformRecord
  const members = Array.from(group.iterateChildren(), ({ node, offset }) => ({
    node,
    pos: pos + 1 + offset,
  }))
  const bounds = BoundingBoxUtil.fromBoundingArray(
    members.map(member => boxInGroup(group, member.node, transforms.get(member.pos) ?? undefined)),
  )
  const width = Math.abs(own.width)
  const height = Math.abs(own.height)
  const fitted = moveSides({ left: 0, top: 0, right: width, bottom: height }, bounds)
  if (!fitted) return

  const move = { x: fitted.left, y: fitted.top }
  const growth = {
    x: fitted.right - fitted.left - width,
    y: fitted.bottom - fitted.top - height,
  }
  const delta = new MoveSizeDelta(move, growth)
  deltas.set(pos, new ObjectDelta(own, delta))
  transforms.set(pos, delta.apply(own))
  if (!delta.isMove) return

  const back = new MoveDelta(negatePoint(move))
  for (const member of members) {
    const place = (transforms.get(member.pos) ?? member.node.attrs.transform) as TransformRecord
    deltas.set(member.pos, new ObjectDelta(place, back))
    transforms.set(member.pos, back.apply(place))
  }
}

/** The box with the sides of the other one, except for those that only rounding sets apart; null when all of them stay. */
function moveSides(box: BoundingBox, other: BoundingBox): BoundingBox | null {
  const moved = boxSides.filter(side => !isNear(other[side], box[side]))
  if (moved.length === 0) return null
  return { ...box, ...Object.fromEntries(moved.map(side => [side, other[side]])) }
}

/** `moved`: where the member is to lie in the group, if that is new. */
function boxInGroup(
  group: Node,
  member: Node,
  moved: Partial<TransformRecord> | undefined,
): BoundingBox {
  const { transform, transform_matrix: matrix } = floatingState(group)
  const place = moved
    ? TransformUtil.merge(transform, moved, matrix)
    : floatingState(member).transform!
  const placeMatrix = moved
    ? MatrixUtil.fromTransform(place)
    : floatingState(member).transform_matrix!
  return BoundingBoxUtil.fromTransform(
    place,
    MatrixUtil.multiply(MatrixUtil.reverse(matrix!), placeMatrix),
  )
}
