import { isEqual } from 'es-toolkit'
import type { Node } from '#office/model/nodes/node.ts'
import { STATE_NONE, STATE_UPDATE } from '#office/model/state/ranks.ts'
import { StateUpdater } from '#office/model/state/state-updater.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import type { PresentationRootNode } from '../slides/presentation-root-node.ts'
import { resolveSlide } from '../slides/resolve-slide.ts'
import type { MasterNode } from '../slides/slide-nodes.ts'
import type { PresentationState } from './presentation-state.ts'
import type { SlideUpdates } from './register-updates.ts'

// Masters stand before slides, and each publishes itself and its layouts, so that a slide finds those whose
// looks it takes. After a change the walk skips what didn't change: masters and layouts that did then mark
// their heirs.

export const masterContainer: SlideUpdates = {
  UPDATE_START: { set_global_master_map: publishMasters },
  UPDATE_END: { trim_global_layout_map: (_node, state) => state.trimLayoutMap() },
  INHERITED_START: { find_inherit_slide_container: markAllSlides },
}

export const layoutContainer: SlideUpdates = {
  UPDATE_START: { set_global_layout_map: publishLayouts },
  INHERITED_START: {
    find_inherit_slide_container: (node, state) =>
      StateUpdater.maybeInherited(node, state.getInheritSlideOnly() ?? emptyArray),
  },
}

export const master: SlideUpdates = {
  UPDATE_START: {
    set_global_master_info: (node, state) => state.setMasterInfo(idOf(node), node),
    set_master_layout_id: storeIds,
  },
  UPDATE_END: { clear_global_master_info: (_node, state) => state.setMasterInfo() },
  INHERITED_START: { find_inherit_slide: findHeirsOfMaster },
  INHERITED_END: {
    clear_inherit_slide: (_node, state) => {
      state.setInheritSlideOnly()
      state.setInheritSlide()
    },
  },
}

export const layout: SlideUpdates = {
  UPDATE_START: {
    set_global_layout_info: (node, state) => state.setLayoutInfo(idOf(node), node),
    set_master_layout_id: storeIds,
    find_inherited_slide: (_node, state) => state.setInheritedSlide([state.getMasterNode()!]),
  },
  UPDATE_END: {
    clear_global_layout_info: (_node, state) => state.setLayoutInfo(),
    clear_inherited_slide: (_node, state) => state.setInheritedSlide(),
  },
  INHERITED_START: { find_inherit_slide: findHeirsOfLayout },
  INHERITED_END: { clear_inherit_slide: (_node, state) => state.setInheritSlide() },
}

export const slide: SlideUpdates = {
  UPDATE_START: {
    set_global_slide_info: enterSlide,
    set_master_layout_id: storeIds,
    find_inherited_slide: (_node, state) =>
      state.setInheritedSlide([state.getLayoutNode()!, state.getMasterNode()!]),
  },
  UPDATE_END: {
    clear_global_slide_info: (_node, state) => {
      state.setMasterInfo()
      state.setLayoutInfo()
      state.setSlideInfo()
    },
    clear_inherited_slide: (_node, state) => state.setInheritedSlide(),
  },
}

function rootOf(state: PresentationState): PresentationRootNode {
  return state.getRootNode() as PresentationRootNode
}

function idOf({ attrs }: Node): string {
  return attrs.id as string
}

function publishMasters(container: Node, state: PresentationState): number {
  state.resetMasterMap()
  for (const node of container.getContent()) state.setMasterMapItem(idOf(node), node)
  return updateIfChildrenChanged(container)
}

function publishLayouts(container: Node, state: PresentationState): number {
  const masterId = state.getMasterId()!
  state.resetLayoutMap(masterId)
  for (const node of container.getContent()) state.setLayoutMapItem(masterId, idOf(node), node)
  return updateIfChildrenChanged(container)
}

/**
 * Others may take their look from a child that was added or removed. The walk itself only finds children that are there and
 * have changed, so the container is updated whole.
 */
export function updateIfChildrenChanged(container: Node): number {
  const ids = container.getContent().map(idOf)
  if (isEqual(ids, container.getState('child_ids'))) return STATE_NONE
  container.setState('child_ids', ids)
  return STATE_UPDATE
}

function enterSlide(node: Node, state: PresentationState): void {
  const resolved = resolveSlide(node, state)
  state.setMasterInfo(idOf(resolved.master), resolved.master)
  state.setLayoutInfo(idOf(resolved.layout), resolved.layout)
  state.setSlideInfo(idOf(node), node)
}

/** The master and layout that the node is drawn with: a slide may name some that don't exist. */
function storeIds(node: Node, state: PresentationState): void {
  node.setState('master_id', state.getMasterId())
  node.setState('layout_id', state.getLayoutId())
}

function markAllSlides(node: Node, state: PresentationState): number {
  return StateUpdater.maybeInherited(node, rootOf(state).queryAllChildNode('slide_container'))
}

/** Slides of other masters are among them, too: where a master lacks a layout, they get the first one of all. */
function findHeirsOfMaster(node: Node, state: PresentationState): number {
  const layouts = (node as MasterNode).getLayoutNodes()
  const slides = rootOf(state)
    .getSlideNodes()
    .filter(heir => {
      const { master, layout } = resolveSlide(heir, state)
      return master === node || layouts.includes(layout)
    })
  state.setInheritSlideOnly(slides)
  state.setInheritSlide([...layouts, ...slides])
  return StateUpdater.maybeInherited(node, slides)
}

function findHeirsOfLayout(node: Node, state: PresentationState): number {
  const heirs = state.getInheritSlideOnly() ?? emptyArray
  const slides = heirs.filter(heir => resolveSlide(heir, state).layout === node)
  state.setInheritSlide(slides)
  return StateUpdater.maybeInherited(node, slides)
}
