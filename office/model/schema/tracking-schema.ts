/*
 * Extends every spec so that its content can be tracked: node types are wrapped in mixins where
 * they need it, and a "tracking" mark is added behind all others. The versioned spec of the base
 * class is the starting point.
 */
import { hasSelfPropertyName } from '../mixins/self-property-name.ts'
import { Trackable } from '../tracking/trackable.ts'
import { TrackableInline } from '../tracking/trackable-inline.ts'
import { TrackingMarkType } from '../tracking/tracking-mark-type.ts'
import { Schema } from './schema.ts'
import type { NodeItemSpec, SchemaSpec } from './schema-spec.ts'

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
  // Both tests ask the declared type, not the wrapped one, so an inline type may get both mixins
  // and one that has a mixin already isn't wrapped twice.
  const declared = item.type
  const has = (name: string) => hasSelfPropertyName(declared, name)
  let type = declared
  if (has('EditableType') && !has('Trackable') && !has('Text'))
    type = Trackable(type, !item.content)
  if (has('Inline') && !has('TrackableInline')) type = TrackableInline(type)
  return { ...item, type }
}
