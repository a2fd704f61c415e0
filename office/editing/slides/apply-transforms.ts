import type { TransformRecord } from '#office/drawing/math/transform-record.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { StepError } from '../steps/step-error.ts'

/** The new places of objects in their groups, by their positions. With null, a placeholder lies where its layout has it. */
export type TransformMap = Map<number, Partial<TransformRecord> | null>

/** No position changes. Fields that a record lacks stay as they are. */
export function applyTransforms(doc: RootNode, transforms: TransformMap): RootNode {
  let changed = doc
  for (const [pos, transform] of transforms) {
    const node = changed.nodeAt(pos)
    if (!node) throw new StepError(`The given position does not point to a node. pos: ${pos}`)
    const moved = node.copy(node.content, { transform })
    changed = changed.replace(pos, pos + node.nodeSize, Slice.from(moved))
  }
  return changed
}
