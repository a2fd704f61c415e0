import type { NodeJson } from '../../document-json.ts'

/** Text boxes hold the lists that their paragraphs belong to. */
export function giveLists(node: NodeJson, lists: ReadonlyMap<string, unknown>): void {
  if (lists.size === 0) return
  for (const child of node.content ?? []) {
    if (child.type !== 'text_box') continue
    const used = new Map<string, unknown>()
    collectLists(child, lists, used)
    if (used.size > 0) child.attrs = { ...child.attrs, listMap: Object.fromEntries(used) }
  }
}

function collectLists(
  node: NodeJson,
  lists: ReadonlyMap<string, unknown>,
  used: Map<string, unknown>,
): void {
  const id = node.attrs?.listId
  if (typeof id === 'string' && lists.has(id)) used.set(id, lists.get(id))
  for (const child of node.content ?? []) collectLists(child, lists, used)
}
