import { own } from '#common/own.ts'
import { isRecord } from '#office/model/values/records.ts'
import type { StoredDocument } from './json-doc-migrator.ts'

/** A node of a stored document. No schema has checked it yet. */
export type StoredNode = StoredDocument

/** Gives the node to use instead, null for none, or nothing to keep it. */
export type JsonNodeHandler = (
  node: StoredNode,
  /** as its own handlers left it; null for the root */
  parent: StoredNode | null,
) => StoredNode | null | undefined

/** By the type that a node has when the walk comes to it. */
export type JsonNodeHandlers = Readonly<
  Record<string, JsonNodeHandler | readonly JsonNodeHandler[]>
>

/** Rewrites a stored tree, parents before their children. What doesn't change is shared with the old one. */
export function walkJsonTree(root: StoredNode, handlers: JsonNodeHandlers): StoredNode {
  const walked = walkNode(root, null, handlers)
  if (!walked) throw new Error('Doc is null after migration.')
  return walked
}

function walkNode(
  node: StoredNode,
  parent: StoredNode | null,
  handlers: JsonNodeHandlers,
): StoredNode | null {
  let current = node
  for (const handle of [own(handlers, String(node.type)) ?? []].flat()) {
    const result = handle(current, parent)
    if (result === null) return null
    current = result ?? current
  }
  const children = childrenOf(current)
  const content = children.flatMap(child => walkNode(child, current, handlers) ?? [])
  const isSame =
    content.length === children.length && content.every((child, i) => child === children[i])
  return isSame ? current : withContent(current, content)
}

export function childrenOf({ content }: StoredNode): readonly StoredNode[] {
  return Array.isArray(content) ? content.filter(isRecord) : []
}

/** Whether the content fits is for the schema to find out, once it reads the document. */
export function withContent(node: StoredNode, content: readonly StoredNode[]): StoredNode {
  return { ...node, content: content as StoredNode['content'] }
}

export function withAttrs(node: StoredNode, attrs: Readonly<Record<string, unknown>>): StoredNode {
  return { ...node, attrs: { ...node.attrs, ...attrs } }
}
