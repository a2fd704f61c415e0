import { MatrixUtil } from '#office/drawing/math/matrix-util.ts'
import type { TransformRecord } from '#office/drawing/math/transform-record.ts'
import { TransformUtil } from '#office/drawing/math/transform-util.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { STATE_NONE, STATE_REDRAW, STATE_UPDATE } from '#office/model/state/ranks.ts'
import { floatingState } from './floating-state.ts'

// An object stores its place as it lies in its group, or on the slide when it is in none. All that draw it
// or look for it want its place on the slide.

/** Keeps the place of the group around the object. Other parents have none. */
export function takeParentTransform(node: Node, parent: Node): number {
  const { transform, transform_matrix } = floatingState(parent)
  if (floatingState(node).parent_transform === transform) return STATE_NONE
  node.setState('parent_transform', transform)
  node.setState('parent_transform_matrix', transform_matrix)
  node.setState('inherit', true)
  return STATE_UPDATE
}

export function mergeTransform(node: Node): number {
  const own = node.attrs.transform as TransformRecord
  const { inherit, parent_transform: parent, parent_transform_matrix: matrix } = floatingState(node)
  if (!inherit && node.getState<AttrValues>('cached_attrs')?.transform === own) return STATE_NONE
  const transform = parent ? TransformUtil.merge(parent, own, matrix) : own
  node.setState('transform', transform)
  node.setState('transform_matrix', MatrixUtil.fromTransform(transform))
  return STATE_REDRAW
}
