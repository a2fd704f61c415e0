import type { NodeItemSpec } from '#office/model/schema/schema-spec.ts'
import { Trackable } from '#office/model/tracking/trackable.ts'
import { TrackingSchema } from '#office/model/tracking/tracking-schema.ts'
import { FloatingObjectType } from '../nodes/floating-object.ts'
import { AbstractSlideType } from '../nodes/slides.ts'
import { presentationSchemaSpec } from './presentation-spec.ts'

/** What objects and slides are to `Trackable`: all of them have content. */
const isLeaf = false

/** Comments can refer to whole objects and slides, not only to text. */
function trackWhole(item: NodeItemSpec): NodeItemSpec {
  const isWhole = [FloatingObjectType, AbstractSlideType].some(
    kind => item.type.prototype instanceof kind,
  )
  return isWhole ? { ...item, type: Trackable(item.type, isLeaf) } : item
}

const nodes = Object.entries(presentationSchemaSpec.nodes).map(
  ([name, item]) => [name, trackWhole(item)] as const,
)

/** The schema of presentations. Older ones are raised to it before they are read. */
export const presentationSchema = new TrackingSchema({
  ...presentationSchemaSpec,
  nodes: Object.fromEntries(nodes),
})
