import { isEqual } from 'es-toolkit'
import { own } from '#common/own.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { listIdOf } from '#office/model/schema/list-block-type.ts'
import { isListContainerType, storedListMap } from '#office/schema/lists/list-container.ts'
import { getListText, isListParagraph } from '#office/schema/lists/list-paragraph.ts'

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
 * Spares the nodes that a root shares with the known document from being drawn again, for which the update of its state has
 * marked them. They look the same in both if styles, lists and the markers of list items do. `markers` are those that the
 * known document had before the update.
 */
export function keepSharedLooks(root: RootNode, known: Node, markers: ListMarkers): void {
  const parts = root.getContent()
  // A style may change the looks of any node.
  if (parts.some((part, at) => part.name === 'style_editor' && part !== known.maybeChild(at)))
    return
  for (const [at, part] of parts.entries()) {
    const former = known.maybeChild(at)
    const lists = findChangedLists(part, former)
    /** Tells whether the node looks as before. To be asked of one after the other: it settles what each counts from. */
    const settleLooks = (node: Node): boolean => {
      root.ensureState(node)
      const id = listIdOf(node)
      if (id !== null && (lists.has(id) || getListText(node) !== markers.get(node))) return false
      return node.getContent().every(settleLooks)
    }
    const isShared = (child: Node, index: number) => child === former?.maybeChild(index)
    const firstOwn = part.getContent().find((child, index) => !isShared(child, index))
    // States are worked out in order: this settles those of all shared children before it.
    if (firstOwn) root.ensureState(firstOwn)
    // The items of slides are never counted together, so there is no need to go through them.
    const countsItems = isListContainerType(part.type)
    for (const child of part.getContent().filter(isShared)) {
      if (!countsItems || settleLooks(child)) child.resetRenderRank()
    }
    if (part === former) part.resetRenderRank()
  }
}

/** The ids of lists that have changed. More items may make all numbers of a list wider, for one. */
function findChangedLists(part: Node, former: Node | null | undefined): ReadonlySet<string> {
  const lists = storedListMap(part)
  const formerLists = Object.entries((former && storedListMap(former)) ?? {})
  const changed = formerLists.filter(([id, list]) => !isEqual(list, lists && own(lists, id)))
  return new Set(changed.map(([id]) => id))
}
