import type { Node } from '#office/model/nodes/node.ts'
import type { PresentationState } from '../state/presentation-state.ts'
import type { PresentationRootNode } from './presentation-root-node.ts'

type Lookup = (id: string) => Node | undefined

/** What a slide takes its look from. */
export interface ResolvedSlide {
  readonly master: Node
  readonly layout: Node
}

/** The master of that id, or the first one. */
export function ensureMasterNode(
  root: PresentationRootNode,
  masterId: string,
  findMaster: Lookup = id => root.getMasterNode(id),
): Node {
  return findMaster(masterId) ?? root.getMasterNode()!
}

/**
 * The layout of that id, or the master's "blank" one. Where the master has neither, it is the first layout of the first
 * master, even if the slide's own master has others: apps are promised that one, and count on it.
 */
export function ensureLayoutNode(
  root: PresentationRootNode,
  masterId: string,
  layoutId: string,
  findLayout: Lookup = id => root.getMasterNode(masterId)?.getLayoutNode(id),
): Node {
  return findLayout(layoutId) ?? findLayout('blank') ?? root.getMasterNode()!.getLayoutNode()!
}

/** The master and layout that a slide is drawn with. It may name some that don't exist. */
export function resolveSlide({ attrs }: Node, state: PresentationState): ResolvedSlide {
  const root = state.getRootNode() as PresentationRootNode
  const master = ensureMasterNode(root, attrs.master_id as string, id => state.getMasterMapItem(id))
  const masterId = master.attrs.id as string
  const layout = ensureLayoutNode(root, masterId, attrs.layout_id as string, id =>
    state.getLayoutMapItem(masterId, id),
  )
  return { master, layout }
}
