import { own } from '#common/own.ts'
import { isRecord } from '#office/model/values/records.ts'
import type { StoredDocument } from './json-doc-migrator.ts'

/** A node of a stored document. No schema has checked it yet. */
export type JsonNode = StoredDocument

/** Gives the node to use instead, null for none, or nothing to keep it. */
export type JsonNodeHandler = (
  node: JsonNode,
  /** as its own handlers left it; null for the root */
  parent: JsonNode | null,
) => JsonNode | null | undefined

/** By the type that a node has when the walk comes to it. */
export type JsonNodeHandlers = Readonly<
  Record<string, JsonNodeHandler | readonly JsonNodeHandler[]>
>

/** Rewrites a stored tree, parents before their children. What doesn't change is shared with the old one. */
export function walkJsonTree(root: JsonNode, handlers: JsonNodeHandlers): JsonNode {
  const walked = walkNode(root, null, handlers)
  if (!walked) throw new Error('Doc is null after migration.')
  return walked
}

function walkNode(
  node: JsonNode,
  parent: JsonNode | null,
  handlers: JsonNodeHandlers,
): JsonNode | null {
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

export function childrenOf({ content }: JsonNode): readonly JsonNode[] {
  return Array.isArray(content) ? content.filter(isRecord) : []
}

/** Whether the content fits is for the schema to find out, once it reads the document. */
export function withContent(node: JsonNode, content: readonly JsonNode[]): JsonNode {
  return { ...node, content: content as JsonNode['content'] }
}

export function withAttrs(node: JsonNode, attrs: Readonly<Record<string, unknown>>): JsonNode {
  return { ...node, attrs: { ...node.attrs, ...attrs } }
}
