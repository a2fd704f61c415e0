import { isEqual, isEqualWith } from 'es-toolkit'
import { own } from '#common/own.ts'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { copyState } from '#office/model/nodes/node-base.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { KindName } from '#office/model/schema/kinds.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { isListContainerType, storedListMap } from '#office/schema/lists/list-container.ts'
import { getListText, isListParagraph, listIdOf } from '#office/schema/lists/list-paragraph.ts'

/** Whose children are read one by one: there may be thousands. */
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

/** How deep nodes are looked for in a known document: its parts, and what these consist of. */
const sharedDepth = 2

/**
 * Makes nodes of a document's JSON as the schema does, but in steps. They have no state yet. Where `known` is
 * another document on such pages, parts and blocks that it has in the same place are the same nodes here.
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
  // Then the update of the state sees what has changed.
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

/** What stands before each item of the lists of a text */
export type ListMarkers = ReadonlyMap<Node, string>

export function readListMarkers(root: Node): ListMarkers {
  const markers = new Map<Node, string>()
  const read = (node: Node) => {
    if (isListParagraph(node)) markers.set(node, getListText(node))
    node.getContent().forEach(read)
  }
  for (const part of root.getContent()) if (isListContainerType(part.type)) read(part)
  return markers
}

/**
 * For a root with its state. What it shares with the known document looks the same in both, as far as the
 * styles, the lists and the markers of their items are the same, though the update of the state has marked it
 * to be drawn again. The markers are those that the known document had before.
 */
export function keepSharedLooks(root: RootNode, known: Node, markers: ListMarkers): void {
  const parts = root.getContent()
  if (parts.some((part, at) => part.name === 'style_editor' && part !== known.maybeChild(at)))
    return
  for (const [at, part] of parts.entries()) {
    const former = known.maybeChild(at)
    const lists = findChangedLists(part, former)
    const looksSame = (node: Node): boolean => {
      root.ensureState(node)
      const id = listIdOf(node)
      if (id !== null && (lists.has(id) || getListText(node) !== markers.get(node))) return false
      return node.getContent().every(looksSame)
    }
    const isShared = (child: Node, index: number) => child === former?.maybeChild(index)
    const firstOwn = part.getContent().find((child, index) => !isShared(child, index))
    if (firstOwn) root.ensureState(firstOwn)
    // Slides count none of their items together, and there may be many before the last shared one.
    const countsItems = isListContainerType(part.type)
    for (const child of part.getContent().filter(isShared)) {
      if (!countsItems || looksSame(child)) child.resetRenderRank()
    }
    if (part === former) part.resetRenderRank()
  }
}

/** By id. How wide the numbers are, for one, depends on how many there are. */
function findChangedLists(part: Node, former: Node | null | undefined): ReadonlySet<string> {
  const lists = storedListMap(part)
  const formerLists = Object.entries((former && storedListMap(former)) ?? {})
  const changed = formerLists.filter(([id, list]) => !isEqual(list, lists && own(lists, id)))
  return new Set(changed.map(([id]) => id))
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
