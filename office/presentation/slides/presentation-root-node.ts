/*
 * Finds the masters, layouts and slides of a presentation and tells where they are. The look-ups
 * build on private lists of nodes with offsets, which are made anew on each call by adding up the
 * offsets of the nested containers. Masters and layouts are matched by their `id` attribute,
 * slides by the ids in their state. A missing node is given as undefined, its offset as NaN. The
 * two map methods differ from the other look-ups in which of two masters with one id they choose.
 */
import type { FoundNode } from '#office/model/nodes/content-query.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { RootNode } from '#office/model/nodes/root-node.ts'
import type { KindName } from '#office/model/schema/kinds.ts'
import { visitEach } from '#office/model/values/visit-each.ts'
import { PresentationState } from '../state/presentation-state.ts'
import { placedChildren } from './placed-children.ts'
import type { MasterNode, SlideNode } from './slide-nodes.ts'

/**
 * Null and undefined mean that no id is asked for, which widens the search for masters and layouts
 * instead of failing it.
 */
type Id = string | null | undefined

/** Offsets count from the start of the document's content. */
interface Placed<N extends Node = Node> extends FoundNode {
  readonly node: N
}

/**
 * `masterIndex` counts among all masters, `layoutIndex` within the layout's own master.
 */
interface PlacedLayout extends Placed {
  readonly masterIndex: number
  readonly layoutIndex: number
}

/**
 * A whole presentation. Masters and layouts are found by their own ids, slides by the ids of the master and layout that
 * they are drawn with (`resolveSlide`): a slide may name some that don't exist.
 */
export class PresentationRootNode extends RootNode {
  override createGlobalState(): PresentationState {
    return new PresentationState()
  }

  getMasterNodes(): MasterNode[] {
    // The assertion relies on the root having a master container; without one this would throw.
    return this.queryChildNode('master_container', true)!.childs as MasterNode[]
  }

  getMasterDatas(): Placed<MasterNode>[] {
    return this.#childDatas('master_container') as Placed<MasterNode>[]
  }

  getMasterOffsets(): number[] {
    return this.getMasterDatas().map(({ offset }) => offset)
  }

  forEachMaster<R>(
    visit: (master: MasterNode, offset: number, index: number) => R,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    const masters = this.getMasterDatas().map(
      ({ node, offset }, index) => [node, offset, index] as const,
    )
    return visitEach(masters, visit, receiver, stopOnResult)
  }

  /** The first of that id, or the first of all when no id is given. */
  getMasterData(id?: Id): Placed<MasterNode> | undefined {
    // An id that no master has gives undefined. There is no fallback to the first master here;
    // `ensureMasterNode` adds that.
    return this.getMasterDatas().find(({ node }) => id == null || node.attrs.id === id)
  }

  getMasterNode(id?: Id): MasterNode | undefined {
    return this.getMasterData(id)?.node
  }

  getMasterOffset(id?: Id): number {
    // NaN rather than 0 or −1, as 0 can be a real offset. NaN isn't equal to itself, so callers
    // have to test with `Number.isNaN`.
    return this.getMasterData(id)?.offset ?? Number.NaN
  }

  getLayoutContainerData(masterId?: Id): FoundNode | undefined {
    const master = this.getMasterData(masterId)
    if (!master) return undefined
    const { node, offset } = master.node.getLayoutContainerData()
    // The master counts offsets from its own content, which starts one after the master. With the
    // master at 1 and its layout container at 6 inside it, the result is 1 + 1 + 6 = 8.
    return { node, offset: master.offset + 1 + offset }
  }

  getLayoutContainerNode(masterId?: Id): Node | undefined {
    return this.getLayoutContainerData(masterId)?.node
  }

  getLayoutContainerOffset(masterId?: Id): number {
    return this.getLayoutContainerData(masterId)?.offset ?? Number.NaN
  }

  /** Of that master, or of all when no id is given. */
  getLayoutDatas(masterId?: Id): FoundNode[] {
    // Copies just these two properties, so that the indexes of the private list don't get out.
    return this.#layouts(masterId).map(({ node, offset }) => ({ node, offset }))
  }

  getLayoutNodes(masterId?: Id): Node[] {
    return this.#layouts(masterId).map(({ node }) => node)
  }

  getLayoutOffsets(masterId?: Id): number[] {
    return this.#layouts(masterId).map(({ offset }) => offset)
  }

  forEachLayout<R>(
    masterId: Id,
    visit: (layout: Node, offset: number, masterIndex: number, layoutIndex: number) => R,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    const layouts = this.#layouts(masterId).map(
      ({ node, offset, masterIndex, layoutIndex }) =>
        [node, offset, masterIndex, layoutIndex] as const,
    )
    return visitEach(layouts, visit, receiver, stopOnResult)
  }

  getLayoutData(masterId?: Id, layoutId?: Id): FoundNode | undefined {
    // Without a master id the search runs through the layouts of all masters in order, so a layout
    // id that several masters use gives the one of the earliest.
    return this.getLayoutDatas(masterId).find(
      ({ node }) => layoutId == null || node.attrs.id === layoutId,
    )
  }

  getLayoutNode(masterId?: Id, layoutId?: Id): Node | undefined {
    return this.getLayoutData(masterId, layoutId)?.node
  }

  getLayoutOffset(masterId?: Id, layoutId?: Id): number {
    return this.getLayoutData(masterId, layoutId)?.offset ?? Number.NaN
  }

  getSlideCount(): number {
    return this.#slideContainer.childCount
  }

  getSlideNode(index: number): SlideNode | undefined {
    // Turns the null for an index without a slide into undefined, which the other look-ups give.
    return (this.#slideContainer.maybeChild(index) as SlideNode | null) ?? undefined
  }

  getSlideData(index: number): Placed<SlideNode> | undefined {
    const node = this.getSlideNode(index)
    return node && { node, offset: this.getSlideOffset(index) }
  }

  getSlideOffset(index: number): number {
    const container = this.#slideContainer
    // An index without a slide must be caught before the sum below, which would otherwise be
    // worked out for a slide that isn't there.
    if (!container.maybeChild(index)) return Number.NaN
    // With the slide container at 20 and the slide at 12 inside it, this gives 20 + 1 + 12 = 33.
    return this.queryChildOffset('slide_container') + 1 + container.offsetAt(index)
  }

  /** Without an id there is none, unlike for masters and layouts. */
  getSlideNodeById(id?: Id): SlideNode | undefined {
    return id ? this.getSlideNodes().find(slide => slide.attrs.id === id) : undefined
  }

  getSlideDatas(masterId?: Id, layoutId?: Id): Placed<SlideNode>[] {
    return this.#slides(masterId, layoutId).map(({ node, offset }) => ({ node, offset }))
  }

  getSlideNodes(masterId?: Id, layoutId?: Id): SlideNode[] {
    return this.#slides(masterId, layoutId).map(({ node }) => node)
  }

  getSlideOffsets(masterId?: Id, layoutId?: Id): number[] {
    return this.#slides(masterId, layoutId).map(({ offset }) => offset)
  }

  forEachSlide<R>(
    masterId: Id,
    layoutId: Id,
    visit: (slide: SlideNode, offset: number, index: number) => R,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    // The index is the slide's place in the whole presentation, also when the ids leave some
    // slides out, so it can be passed to `getSlideNode`.
    const slides = this.#slides(masterId, layoutId).map(
      ({ node, offset, index }) => [node, offset, index] as const,
    )
    return visitEach(slides, visit, receiver, stopOnResult)
  }

  /** By id; of two masters with one id the later counts. */
  createMasterNodeMap(): Map<string, MasterNode> {
    // A later entry of a `Map` replaces an earlier one with the same key. `getMasterNode` takes
    // the first match instead, so the two can give different masters for one id.
    return new Map(this.getMasterNodes().map(master => [master.attrs.id as string, master]))
  }

  /** By the master's id, then by the layout's. */
  createLayoutNodeMap(): Map<string, Map<string, Node>> {
    // Where two masters share an id, the later one's layouts replace those of the earlier one as a
    // whole; the two sets aren't merged.
    return new Map(
      this.getMasterNodes().map(master => [
        master.attrs.id as string,
        master.createLayoutNodeMap(),
      ]),
    )
  }

  get #slideContainer(): Node {
    return this.queryChildNode('slide_container', true)!
  }

  #childDatas(containerName: KindName): FoundNode[] {
    // `placedChildren` adds the container's own offset, so the results count from the start of the
    // document's content.
    return placedChildren(this.queryChild(containerName, true)!)
  }

  /** Of two masters with one id, only those of the first. */
  #layouts(masterId: Id): PlacedLayout[] {
    // The indexes have to be given before the filter below, or a master picked by its id would
    // always get index 0.
    const masters = this.getMasterDatas().map((master, masterIndex) => ({ ...master, masterIndex }))
    // An id that no master has leaves an empty list, and so no layouts.
    const named = masters.filter(({ node }) => node.attrs.id === masterId).slice(0, 1)
    return (masterId == null ? masters : named).flatMap(master =>
      master.node.getLayoutDatas().map(({ node, offset }, layoutIndex) => ({
        node,
        offset: master.offset + 1 + offset,
        masterIndex: master.masterIndex,
        layoutIndex,
      })),
    )
  }

  /**
   * Compares the state, not the attributes: the state has the master and layout that the slide
   * really got. A slide that names the missing master "gone" is found under the first master. As
   * in `#layouts`, the index is given before filtering.
   */
  #slides(masterId: Id, layoutId: Id): (Placed<SlideNode> & { readonly index: number })[] {
    return this.#childDatas('slide_container')
      .map((slide, index) => ({ ...(slide as Placed<SlideNode>), index }))
      .filter(
        ({ node }) =>
          (masterId == null || node.getState('master_id') === masterId) &&
          (layoutId == null || node.getState('layout_id') === layoutId),
      )
  }
}
