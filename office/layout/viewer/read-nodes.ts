import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { Schema } from '#office/model/schema/schema.ts'

/** Whose children are read one by one: there may be thousands. */
const longKinds = ['RootType', 'EditArea', 'Table']

/** Makes nodes of a document's JSON as the schema does, but in steps. They have no state yet. */
export function* readNodes(schema: Schema, json: NodeJson): Generator<void, RootNode> {
  return (yield* readNode(schema, json)) as RootNode
}

function* readNode(schema: Schema, json: NodeJson): Generator<void, Node> {
  const type = schema.nodeType(json.type)
  if (!json.content || !longKinds.some(kind => type.is(kind))) {
    yield
    return schema.nodeFromJSON(json)
  }
  const children: Node[] = []
  for (const child of json.content) children.push(yield* readNode(schema, child))
  return type.create(json.attrs, Fragment.create(children), schema.marksFromJSON(json.marks))
}
