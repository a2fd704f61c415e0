/*
 * Extends a given inline type class, once it is known to be one, and changes just which marks go
 * into its JSON.
 */
import type { JsonConversionOptions } from '../marks/json-conversion.ts'
import { filterSet, type MarkSet } from '../marks/mark-set.ts'
import { hasSelfPropertyName } from '../mixins/self-property-name.ts'
import type { Node } from '../nodes/node.ts'
import type { NodeTypeClass } from '../schema/node-type.ts'
import { leavesTrackings } from './leaves-trackings.ts'

/** An inline type whose copies leave the comments behind. */
export function TrackableInline(Base: NodeTypeClass): NodeTypeClass {
  if (!hasSelfPropertyName(Base, 'Inline')) {
    throw new Error('Unable to mixin TrackableInline to non-inline.')
  }

  return class TrackableInlineType extends Base {
    static getSelfPropertyName(): string {
      return 'TrackableInline'
    }

    override computeJsonConversionMarks(node: Node, options: JsonConversionOptions): MarkSet {
      // The base class settles the marks first and only those of the kind `Tracking` are taken
      // out. For another target than the clipboard, or with `preserveTrackings`, its result is
      // passed on as it is.
      const marks = super.computeJsonConversionMarks(node, options)
      return leavesTrackings(options) ? filterSet(marks, ({ type }) => !type.is('Tracking')) : marks
    }
  }
}
