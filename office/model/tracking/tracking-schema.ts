// Adds to nodes what they do with positions, and how they are drawn. Every document has such a schema.
import '../positions/node-members.ts'
import '../rendering/schema-renderer.ts'
import { hasSelfPropertyName } from '../mixins/self-property-name.ts'
import { Schema } from '../schema/schema.ts'
import type { NodeItemSpec, SchemaSpec } from '../schema/schema-spec.ts'
import { Trackable } from './trackable.ts'
import { TrackableInline } from './trackable-inline.ts'
import { TrackingMarkType } from './tracking-mark-type.ts'

/** A schema whose content keeps the ids of the comments that speak of it. */
export class TrackingSchema extends Schema {
  override transformSpec(spec: SchemaSpec): SchemaSpec {
    const versioned = super.transformSpec(spec)
    return {
      ...versioned,
      nodes: Object.fromEntries(
        Object.entries(versioned.nodes).map(([name, item]) => [name, trackItem(item)]),
      ),
      marks: [...(versioned.marks ?? []), ['tracking', TrackingMarkType]],
    }
  }
}

function trackItem(item: NodeItemSpec): NodeItemSpec {
  const declared = item.type
  const has = (name: string) => hasSelfPropertyName(declared, name)
  const isTracked = has('EditableType') && !has('Trackable') && !has('Text')
  const isLeaf = !item.content
  const tracked = isTracked ? Trackable(declared, isLeaf) : declared
  const isInline = has('Inline') && !has('TrackableInline')
  return { ...item, type: isInline ? TrackableInline(tracked) : tracked }
}
