import { isEqual, isEqualWith } from 'es-toolkit'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { copyState } from '#office/model/nodes/node-base.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { KindName } from '#office/model/schema/kinds.ts'
import type { Schema } from '#office/model/schema/schema.ts'

/** Nodes whose children are read one by one, as there may be thousands. */
const longKinds: readonly KindName[] = [
  'RootType',
  'EditArea',
  'Table',
  'SlideContainer',
  'Slide',
  'SlideContentContainer',
  'ObjectGroup',
]

/** A node that was read before, and what it was made of. */
export interface KnownNode {
  readonly json: NodeJson
  readonly node: Node
}

/** Levels below the root at which nodes are taken from a known document: its parts, and the blocks of these. */
const sharedDepth = 2

/**
 * Makes nodes of a document's JSON as the schema does, but in steps. They have no state yet. If `known` has
 * the same attributes, parts and blocks that it has in the same place are taken from there.
 */
export function* readNodes(
  schema: Schema,
  json: NodeJson,
  known?: KnownNode,
): Generator<void, RootNode> {
  if (!known || !isEqual(known.json.attrs, json.attrs)) {
    return (yield* readNode(schema, json)) as RootNode
  }
  const parts = yield* readChildren(schema, json, known, sharedDepth)
  return known.node.copy(Fragment.create(parts)) as RootNode
}

function* readNode(
  schema: Schema,
  json: NodeJson,
  known?: KnownNode,
  depth = 0,
): Generator<void, Node> {
  const type = schema.nodeType(json.type)
  const former = depth > 0 && known?.node.type === type ? known : undefined
  if (!json.content || (!former && !longKinds.some(kind => type.is(kind)))) {
    yield
    return schema.nodeFromJSON(json)
  }
  const children = yield* readChildren(schema, json, former, depth)
  const node = type.create(json.attrs, Fragment.create(children), schema.marksFromJSON(json.marks))
  // From the former state, the next update sees what has changed.
  if (former?.node.state) node.localAttrs = copyState(former.node.state)
  return node
}

function* readChildren(
  schema: Schema,
  { content = [] }: NodeJson,
  known: KnownNode | undefined,
  depth: number,
): Generator<void, Node[]> {
  const children: Node[] = []
  for (const [index, child] of content.entries()) {
    const former = known && childOf(known, index)
    if (former && isSame(former.json, child)) children.push(former.node)
    else children.push(yield* readNode(schema, child, former, depth - 1))
  }
  return children
}

function childOf({ json, node }: KnownNode, index: number): KnownNode | undefined {
  const child = node.maybeChild(index)
  const childJson = json.content?.[index]
  return child && childJson ? { json: childJson, node: child } : undefined
}

/** Drawings have other ids each time that a file is read. */
function isSame(json: NodeJson, other: NodeJson): boolean {
  return isEqualWith(json, other, (_a, _b, key, parent) =>
    key === 'id' && Object.hasOwn(parent as object, 'config') ? true : undefined,
  )
}
