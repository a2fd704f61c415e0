/*
 * Gives text boxes a `listMap` with just those lists that paragraphs inside them refer to by
 * `listId`. Before boxes are measured, the maps of a drawing's boxes are merged again and laid
 * over the usual look.
 */
import type { NodeJson } from '../../document-json.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import type { ListJson } from '../numbering/list-map.ts'

/** Text boxes hold the lists that their paragraphs belong to. */
export function giveLists(node: NodeJson, lists: ReadonlyMap<string, ListJson>): void {
  if (lists.size === 0) return
  for (const child of node.content ?? []) {
    // Looks at direct children alone, but the search within a box goes all the way down, so an
    // outer box also gets the lists of boxes inside it.
    if (child.type !== 'text_box') continue
    const used = new Map<string, ListJson>()
    collectLists(child, lists, used)
    if (used.size > 0) child.attrs = { ...child.attrs, listMap: Object.fromEntries(used) }
  }
}

/** `usual` with the lists of a drawing's boxes, for measuring their text. */
export function withListsOf(nodes: readonly NodeJson[], usual: UsualLook): UsualLook {
  // A box without lists yields undefined here, which `Object.assign` skips.
  const maps = nodes.flatMap(({ content = [] }) => content.map(({ attrs }) => attrs?.listMap))
  const lists = Object.assign({}, ...maps) as NonNullable<UsualLook['lists']>
  return Object.keys(lists).length > 0 ? { ...usual, lists } : usual
}

function collectLists(
  node: NodeJson,
  lists: ReadonlyMap<string, ListJson>,
  used: Map<string, ListJson>,
): void {
  const id = node.attrs?.listId
  const list = typeof id === 'string' ? lists.get(id) : undefined
  if (list) used.set(id as string, list)
  for (const child of node.content ?? []) collectLists(child, lists, used)
}
