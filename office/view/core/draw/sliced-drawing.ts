import { appendAllChilds } from '#office/model/dom/change-tree.ts'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import type {
  RenderPassOptions,
  RenderRecord,
} from '#office/model/rendering/render-pass-options.ts'
import { RENDER_REDRAW } from '#office/model/state/ranks.ts'
import { dirtyNode } from '../flush/dirty-nodes.ts'
import { findChildContainer } from '../pm-element/children.ts'
import { readOffset, writeOffset, writeSize } from '../pm-element/element-kinds.ts'
import { removeAll } from '../pm-element/segments.ts'
import { DrawPluginBase, type DrawScope, type ScanOptions } from './draw-plugin-base.ts'
import { findGrowth, type Growth } from './growth.ts'
import type { HookedDrawingOptions } from './hooked-drawing.ts'
import { inViewFirst } from './in-view-first.ts'
import { findReplaced, placeReplacements } from './replaced-children.ts'
import { createSliceTimer, type SliceTimer } from './slice-timer.ts'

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
    const replaced = scope.isDrawnAtOnce
      ? []
      : findReplaced(root, oldRoot, node => this.filterReplaceable(node), scope.dirty)
    const growth = replaced.length > 0 ? undefined : findGrowth(root, oldRoot, this)
    if (growth) yield* this.#drawGrowth(growth, root, oldRoot, options)
    else if (replaced.length > 0) yield* this.#drawReplaced(replaced, root, oldRoot, options)
    else this.scan(this.pm.content, root, oldRoot, 0, options)
    root.resetRenderRank()
  }

  /** What was there is brought up to date at once, and the new blocks follow in slices. */
  *#drawGrowth(
    { node, index, first, shownParts }: Growth,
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
    placeInRow(root.getContent().slice(index + 1), offset + node.nodeSize)

    const timer = this.#createTimer(options)
    const sliced = {
      ...options,
      ...(timer && { progressiveStopThreshold: afterParts(shownParts, timer) }),
    }
    const records = new DomRenderPass(sliced).renderMore(node, element, container, {
      first,
      pos: offset,
    })
    timer?.begin(start)
    const slices = this.pm.schema.getDomRenderer().handleProgressiveGenerator(records, sliced)
    yield* drawRest(slices, timer)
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
    const replacements = placeReplacements(node, old, options.pos, options.redrawn)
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

/** The elements of nodes that follow each other get their offsets, the first one that offset. */
function placeInRow(nodes: readonly Node[], offset: number): void {
  let next = offset
  for (const { dom, nodeSize } of nodes) {
    if (dom) writeOffset(dom, next)
    next += nodeSize
  }
}

/** The first slice draws at least so many parts as were shown before, so that no page vanishes for a moment. */
function afterParts(shownParts: number, timer: SliceTimer): (record: RenderRecord) => boolean {
  let drawnParts = 0
  return ({ dom }) => {
    // Records without an element are pauses within a part.
    if (dom) drawnParts += 1
    return drawnParts > shownParts && timer.isOver()
  }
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
