import type { Node } from '#office/model/nodes/node.ts'
import type { NodeClass } from '#office/model/schema/node-type.ts'
import type { SlideJsonOptions } from '#office/model/selection/presentation-parts.ts'
import { ObjectGroupNode } from '../floating/box-nodes.ts'
import { FloatingObjectType } from './floating-object.ts'

/** Objects that are moved as one. Their places count from the group's own corner. */
export class ObjectGroupType extends FloatingObjectType {
  get isObjectGroup(): boolean {
    return true
  }

  override get Node(): NodeClass {
    return ObjectGroupNode
  }

  /** The members stay where they lie in the group. */
  override overrideJsonConversionContentOptions(
    _group: Node,
    options: SlideJsonOptions,
  ): SlideJsonOptions {
    if (!options.use_abs_transform) return options
    const { use_abs_transform, ...rest } = options
    return rest
  }
}
