import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { RootNode } from '#office/model/nodes/root-node.ts'
import { mergeSpec } from '#office/model/schema/merge-spec.ts'
import { NonEditableType } from '#office/model/schema/non-editable-type.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { TrackingSchema } from '#office/model/tracking/tracking-schema.ts'
import { BasicRoot } from '../containers/basic-root.ts'
import { ContentEditable } from '../containers/content-editable.ts'
import { ListContainer } from '../lists/list-container.ts'
import { baseSchemaSpec } from '../spec/base.ts'

/** px that the text of the area is wide */
export const areaWidth = 600

/** As the body of a document: lists, and a fixed width for the text. */
export class AreaType extends ListContainer(ContentEditable(NonEditableType)) {
  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    this.registerListContainer(map)
    map.register(map.SELF_START, this.name, 'set_width', null, node =>
      node.setState('text_rect_info', { left: 0, width: areaWidth }),
    )
  }
}

/** Documents of an area with paragraphs, and nothing else. */
export const paragraphSchema = new TrackingSchema(
  mergeSpec(baseSchemaSpec, {
    name: 'paragraphs',
    version: 1,
    nodes: {
      doc: { type: BasicRoot, content: 'area' },
      area: { type: AreaType, content: 'block+' },
    },
  }),
)

/** The area of a document that holds just these blocks, its derived state up to date. */
export function areaOf(
  blocks: readonly NodeJson[],
  attrs?: AttrValues,
  schema: Schema = paragraphSchema,
): Node {
  const root = schema.nodeFromJSON({
    type: 'doc',
    content: [{ type: 'area', ...(attrs && { attrs }), content: blocks }],
  })
  if (!(root instanceof RootNode)) throw new Error('The document type makes other nodes.')
  return root.updateState().child(0)
}

/** A paragraph of such a document. */
export function paragraphOf(attrs: AttrValues = {}, ...content: readonly NodeJson[]): Node {
  return areaOf([{ type: 'paragraph', attrs, content }]).child(0)
}
