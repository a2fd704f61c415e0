import { appendAllChilds } from '#office/model/dom/tree.ts'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import type {
  RenderPassOptions,
  RenderRecord,
} from '#office/model/rendering/render-pass-options.ts'
import { RENDER_NONE, RENDER_REDRAW } from '#office/model/state/ranks.ts'
import { dirtyNode } from '../flush/dirty-nodes.ts'
import { findChildContainer } from '../pm-element/children.ts'
import { readOffset, writeOffset, writeSize } from '../pm-element/element-kinds.ts'
import { removeAll } from '../pm-element/segments.ts'
import { childPlaces } from './child-places.ts'
import { DrawPluginBase, type DrawScope, type ScanOptions } from './draw-plugin-base.ts'
import type { HookedDrawingOptions } from './hooked-drawing.ts'
import { inViewFirst } from './in-view-first.ts'
import { createSliceTimer, type SliceTimer } from './slice-timer.ts'

/** A drawn node that got more children at its end, or near it a child with more parts. */
interface GrownNode {
  readonly node: Node
  /** its place in the root */
  readonly index: number
  /** index of the first child to draw: a new one, or the one that got more parts */
  readonly first: number
  /** how many parts that child had before; 0 for a new one */
  readonly shownParts: number
}

/** A child that is drawn anew, and what stands in its place. */
interface Replacement {
  readonly child: Node
  readonly offset: number
  readonly former: Element | null
}

/** Fewer new blocks than these are drawn at once, without slices. */
const fewBlocks = 20

/** ms after which scrolling is over */
const scrollPause = 300

/** Draws what is long in slices: a whole document, and what joins one that is on the page already. */
export abstract class SlicedDrawing<
  Options extends HookedDrawingOptions = HookedDrawingOptions,
> extends DrawPluginBase<Options> {
  abstract createDrawOptions(): RenderPassOptions

  /** When somebody last scrolled, by wheel or finger. Views also scroll by themselves, to stay at the end while they draw. */
  #lastScroll = Number.NEGATIVE_INFINITY

  override bindEvents(): void {
    const { root } = this.pm
    const onScroll = () => {
      this.#lastScroll = performance.now()
    }
    const options = { capture: true, passive: true }
    for (const name of ['wheel', 'touchmove']) {
      root.addEventListener(name, onScroll, options)
      this.monStopper(() => root.removeEventListener(name, onScroll, options))
    }
  }

  #createTimer({ progressiveStopThreshold }: RenderPassOptions): SliceTimer | undefined {
    return createSliceTimer(progressiveStopThreshold, {
      isScrolling: () => performance.now() < this.#lastScroll + scrollPause,
      isFirstView: () => this.pm.flushing.isFirstView,
    })
  }

  /** Each step draws one slice. */
  *draw(root: RootNode, oldRoot?: RootNode, scope: DrawScope = {}): Generator<void, void> {
    const isRedraw =
      oldRoot &&
      ![root, oldRoot].some(marked => scope.dirty?.get(marked) === dirtyNode) &&
      root.getRenderRank() !== RENDER_REDRAW &&
      root.sameMarkup(oldRoot)
    if (!isRedraw) {
      yield* this.#drawAll(root, scope)
      return
    }
    const options = { ...this.createDrawOptions(), ...scope }
    const replaced = scope.isDrawnAtOnce ? [] : this.#findReplaced(root, oldRoot, scope)
    const grown = replaced.length > 0 ? undefined : this.#findGrown(root, oldRoot)
    if (grown) yield* this.#drawGrown(grown, root, oldRoot, options)
    else if (replaced.length > 0) yield* this.#drawReplaced(replaced, root, oldRoot, options)
    else this.scan(this.pm.content, root, oldRoot, 0, options)
    root.resetRenderRank()
  }

  /** The body, if it or a block near its end got many parts there, and none of the blocks before moved. */
  #findGrown(root: RootNode, oldRoot: RootNode): GrownNode | undefined {
    const index = root
      .getContent()
      .findIndex(child => this.filterContentProgressiveRenderable(child))
    if (index === -1) return undefined
    const node = root.child(index)
    const old = oldRoot.maybeChild(index)
    if (node.type !== old?.type || old.isEmpty) return undefined
    const { first, shownParts } = this.#findGrowth(node, old)
    const hasGrown = first < old.childCount || node.childCount >= first + fewBlocks
    return hasGrown && canDrawFrom(first, node, old)
      ? { node, index, first, shownParts }
      : undefined
  }

  /** At the first child that got many more parts, or else behind the last one. */
  #findGrowth(node: Node, old: Node): Pick<GrownNode, 'first' | 'shownParts'> {
    for (const [at, child] of old.getContent().entries()) {
      if (this.#goesOn(child, node.maybeChild(at))) {
        return { first: at, shownParts: child.childCount }
      }
    }
    return { first: old.childCount, shownParts: 0 }
  }

  /** A child that is drawn step by step may have many more parts by now. */
  #goesOn(old: Node, child: Node | null | undefined): boolean {
    const isLonger = child?.type === old.type && child.childCount >= old.childCount + fewBlocks
    return isLonger && this.filterSteppable(old)
  }

  /** What was there is brought up to date at once, and the new blocks follow in slices. */
  *#drawGrown(
    { node, index, first, shownParts }: GrownNode,
    root: RootNode,
    oldRoot: RootNode,
    options: ScanOptions,
  ): Generator<void, void> {
    const start = performance.now()
    const former = node.duplicate(node.content.cutByIndex(0, first))
    const shown = root.duplicate(root.content.replaceChild(index, former))
    this.scan(this.pm.content, shown, oldRoot, 0, options)
    const element = former.dom
    const container = element && findChildContainer(element)
    if (!container) throw new Error(`Nothing is rendered by node ${node.name}.`)
    this.linkDOM(node, element)
    writeSize(element, node.nodeSize)
    const offset = readOffset(element) ?? 0
    let next = offset + node.nodeSize
    for (const { dom, nodeSize } of root.getContent().slice(index + 1)) {
      if (dom) writeOffset(dom, next)
      next += nodeSize
    }
    const timer = this.#createTimer(options)
    let drawnParts = 0
    // The first slice draws at least what was shown before, so that no page vanishes for a moment.
    const isOver = ({ dom }: RenderRecord) => {
      // Records without an element are pauses within a part.
      if (dom) drawnParts += 1
      return drawnParts > shownParts && timer?.isOver() === true
    }
    const sliced = { ...options, ...(timer && { progressiveStopThreshold: isOver }) }
    const pass = new DomRenderPass(sliced)
    const records = pass.renderMore(node, element, container, { first, pos: offset })
    timer?.begin(start)
    const slices = this.pm.schema.getDomRenderer().handleProgressiveGenerator(records, sliced)
    yield* drawRest(slices, timer)
  }

  /**
   * The indexes in the root of nodes whose children are replaced one by one. Where children that were there before
   * have moved, or have something to draw in them, all are compared instead.
   */
  #findReplaced(root: RootNode, oldRoot: RootNode, { dirty }: DrawScope): readonly number[] {
    const isDrawn = (child: Node) => child.getRenderRank() === RENDER_NONE && !dirty?.has(child)
    return [...root.getContent().keys()].filter(index => {
      const [node, old] = [root.child(index), oldRoot.maybeChild(index)]
      if (!this.filterReplaceable(node) || node.type !== old?.type) return false
      return hasOthers(node, old) && keepsPlaces(node, old, isDrawn)
    })
  }

  /** All else is brought up to date at once, and the new children follow in slices. */
  *#drawReplaced(
    replaced: readonly number[],
    root: RootNode,
    oldRoot: RootNode,
    options: ScanOptions,
  ): Generator<void, void> {
    const timer = this.#createTimer(options)
    timer?.begin()
    const sliced = { ...options, ...(timer && { progressiveStopThreshold: timer.isOver }) }
    const formers = root
      .getContent()
      .map((node, index) =>
        replaced.includes(index) ? node.duplicate(oldRoot.child(index).content) : node,
      )
    this.scan(this.pm.content, root.duplicate(Fragment.create(formers)), oldRoot, 0, options)
    let pos = 0
    for (const [index, node] of root.getContent().entries()) {
      const element = formers[index]!.dom
      if (!element) throw new Error(`Nothing is rendered by node ${node.name}.`)
      writeOffset(element, pos)
      if (replaced.includes(index)) {
        this.linkDOM(node, element)
        writeSize(element, node.nodeSize)
        yield* this.#replaceChildren(element, node, oldRoot.child(index), { ...sliced, pos }, timer)
      }
      pos += node.nodeSize
    }
  }

  *#replaceChildren(
    element: Element,
    node: Node,
    old: Node,
    options: ScanOptions & { readonly pos: number },
    timer: SliceTimer | undefined,
  ): Generator<void, void> {
    const container = findChildContainer(element)
    if (!container) throw new Error(`Node ${node.name} is drawn without a place for its content.`)
    const renderer = this.pm.schema.getDomRenderer()
    const replacements = this.#placeChildren(node, old, options)
    for (const index of inViewFirst(replacements.map(({ former }) => former))) {
      const { child, offset, former } = replacements[index]!
      // The child's state depends on the children before it, which may be drawn later.
      for (const _ of this.pm.doc.approachState(child)) {
        if (!timer?.isOver()) continue
        yield
        timer.begin()
      }
      const pos = options.pos + 1 + offset
      const fragment = this.pm.root.createDocumentFragment()
      const slices = renderer.getNodeGenerator(child, fragment, { ...options, pos, offset })
      slices.next()
      container.insertBefore(fragment, former)
      if (former) removeAll(former)
      yield* drawRest(slices, timer)
    }
    for (const { dom } of old.getContent().slice(node.childCount)) if (dom) removeAll(dom)
    this.hookChange(node, element, [element])
  }

  /** Each gets its place at once, whichever is drawn first. Gives those to draw. */
  #placeChildren(
    node: Node,
    old: Node,
    { pos, redrawn }: ScanOptions & { readonly pos: number },
  ): readonly Replacement[] {
    const replacements: Replacement[] = []
    let offset = 0
    for (const [index, child] of node.getContent().entries()) {
      const former = old.maybeChild(index)
      const element = former?.dom ?? null
      if (element) writeOffset(element, offset)
      if (child !== former) {
        redrawn?.set(child, pos + 1 + offset)
        replacements.push({ child, offset, former: element })
      }
      offset += child.nodeSize
    }
    return replacements
  }

  *#drawAll(root: RootNode, scope: DrawScope): Generator<void, void> {
    const start = performance.now()
    const fragment = this.pm.root.createDocumentFragment()
    const drawOptions = this.createDrawOptions()
    const timer = this.#createTimer(drawOptions)
    const options = {
      ...drawOptions,
      ...scope,
      ...(timer && { progressiveStopThreshold: timer.isOver }),
      // So that the root's content starts at 0.
      pos: -1,
    }
    const slices = this.pm.schema.getDomRenderer().getNodeGenerator(root, fragment, options)
    const isDone = slices.next().done
    const element = fragment.firstElementChild
    if (isDone || !element) throw new Error(`Nothing is rendered by node ${root.name}.`)
    this.pm.content.replaceChildren()
    appendAllChilds(this.pm.content, findChildContainer(element) ?? element)
    timer?.begin(start)
    yield* drawRest(slices, timer)
    // What is in its element stands in that of the view by now.
    root.setDOM(null)
  }

  /** Picks nodes whose content is drawn block by block, over several slices. */
  filterContentProgressiveRenderable(_node: Node): boolean {
    return false
  }

  /** Picks those of these blocks that are drawn child by child: they may be longer than many pages. */
  filterSteppable(_node: Node): boolean {
    return false
  }

  /** Picks nodes whose children may all change at once. The new ones then replace the old ones one by one. */
  protected filterReplaceable(_node: Node): boolean {
    return false
  }
}

/**
 * Whether the children from an index on can all be drawn anew: those that the old node had, too, are only a few, and
 * are where they were.
 */
function canDrawFrom(first: number, node: Node, old: Node): boolean {
  const places = childPlaces(old)
  let oldCount = 0
  for (let at = first; at < node.childCount; at++) {
    const place = places.get(node.child(at))
    if (place === undefined) continue
    if (place !== at) return false
    oldCount++
  }
  return oldCount <= fewBlocks
}

/** A slice each time that it is asked to go on */
function* drawRest(
  slices: Iterator<unknown>,
  timer: SliceTimer | undefined,
): Generator<void, void> {
  while (!slices.next().done) {
    yield
    timer?.begin()
  }
}

function hasOthers(node: Node, old: Node): boolean {
  return (
    node.childCount !== old.childCount ||
    node.getContent().some((child, at) => child !== old.child(at))
  )
}

/** Whether each child that the old node had, too, is where it was and needs no drawing. */
function keepsPlaces(node: Node, old: Node, isDrawn: (child: Node) => boolean): boolean {
  const places = childPlaces(old)
  return node.getContent().every((child, at) => {
    const place = places.get(child)
    return place === undefined || (place === at && isDrawn(child))
  })
}
