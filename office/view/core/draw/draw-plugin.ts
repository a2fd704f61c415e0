import { isDom } from '#office/model/dom/node-kinds.ts'
import type { MarkSet } from '#office/model/marks/mark-set.ts'
import type { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type {
  RenderPassOptions,
  StopThreshold,
} from '#office/model/rendering/render-pass-options.ts'
import type { RenderTarget } from '#office/model/rendering/render-spec.ts'
import type { ActiveRangeTracker } from '../marked-ranges/active-range-tracker.ts'
import { setChildContainer } from '../pm-element/children.ts'
import { writeOffset, writeSize } from '../pm-element/element-kinds.ts'
import { ensureRecord } from '../pm-element/element-record.ts'
import { PmElement } from '../pm-element/pm-element.ts'
import { firstSegment, nextSegment } from '../pm-element/segments.ts'
import type { HookedDrawingOptions } from './hooked-drawing.ts'
import { looseDrawingOptions } from './loose-drawing.ts'
import { markText } from './mark-text.ts'
import { SlicedDrawing } from './sliced-drawing.ts'
import { splitTextElement } from './split-text-element.ts'
import { addTrailingBreak } from './trailing-break.ts'

declare module '../plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly draw: DrawPlugin
  }
}

export interface DrawPluginOptions extends HookedDrawingOptions {
  /** when a drawing in slices pauses; by the view's mode when absent */
  readonly progressiveStopThreshold?: StopThreshold
}

/**
 * In ms. A viewer shows the first page early; an editor rather draws more at once. People take what answers within a
 * tenth of a second for immediate.
 */
const sliceTimes: Readonly<Partial<Record<RenderTarget, StopThreshold>>> = {
  editor: { preset: 'time', value: 200 },
  viewer: { preset: 'time', value: 50, longest: 100 },
}

/** Draws the document into the view's content element, and has plugins take part in every step. */
export class DrawPlugin extends SlicedDrawing<DrawPluginOptions> {
  static override readonly pluginName: string = 'draw'

  readonly progressiveStopThreshold = this.options.progressiveStopThreshold

  getDrawTarget(): RenderTarget {
    return this.pm.getMode()
  }

  createDrawOptions(): RenderPassOptions {
    return {
      target: this.getDrawTarget(),
      document: this.pm.root,
      pos: 0,
      ranges: this.pm.ranges.activeRangeTracker(),
      onBeforeRender: node => this.pm.doc.ensureState(node),
      onChildContainer: this.onChildContainer,
      onRender: this.onDrawRender,
      onAfterRender: this.onDrawAfterRender,
      onChange: this.onDrawChange,
      onAfterChildRender: this.onDrawAfterChildRender,
      onMarkRender: this.onDrawMarkRender,
      renderInlineFlat: this.renderInlineFlat,
      overrideChildContainer: this.overrideChildContainer,
      filterContentProgressiveRenderable: node => this.filterContentProgressiveRenderable(node),
      filterSteppable: node => this.filterSteppable(node),
      filterUnseen: node => this.filterUnseen(node),
      progressiveStopThreshold:
        this.progressiveStopThreshold ?? this.getDefaultProgressiveStopThreshold(),
    }
  }

  getDefaultProgressiveStopThreshold(): StopThreshold {
    return sliceTimes[this.getDrawTarget()] ?? (() => false)
  }

  /** Picks nodes whose content nobody sees in such a view, so that it isn't drawn. */
  protected filterUnseen(_node: Node): boolean {
    return false
  }

  // Arrow functions, because the renderer calls them without the plugin.

  readonly onChildContainer = (container: Element, element: Element): void => {
    setChildContainer(element, container)
  }

  readonly overrideChildContainer = (node: Node, element: Element, container: Element): Element =>
    this.hookChildContainer(node, element, container)

  readonly onDrawRender: NonNullable<RenderPassOptions['onRender']> = (
    node,
    element,
    pos,
    _offset,
    pass,
  ) => {
    const rendered = this.hookRender(element, node, pass, pos)
    if (node.isInline) rendered.setAttribute('data-orli-inline', 'true')
    return rendered
  }

  readonly onDrawAfterRender: NonNullable<RenderPassOptions['onAfterRender']> = (
    node,
    element,
    pos,
    offset,
    pass,
  ) => {
    if (node.isInline) {
      element.setAttribute('data-orli-inline-wrapper', node.isText ? 'text' : 'non_text')
    }
    this.applyOffsetSize(element, offset, node.nodeSize)
    this.linkDOM(node, element)
    this.hookAfterRender(node, element, pass, pos)
    return element
  }

  readonly onDrawChange: NonNullable<RenderPassOptions['onChange']> = (
    node,
    element,
    pos,
    _offset,
    change,
  ) => {
    this.hookChange(node, element, pos, change && [change.dom])
  }

  readonly onDrawAfterChildRender: NonNullable<RenderPassOptions['onAfterChildRender']> = (
    node,
    element,
    pos,
    _offset,
    pass,
  ) => {
    if (node.isTextblock) addTrailingBreak(node, element)
    if (this.filterContentProgressiveRenderable(node) || this.filterSteppable(node)) {
      this.syncDrawSize(node, element)
    }
    this.hookAfterChildRender(node, element, pass, pos)
    node.resetRenderRank()
    this.hookRedraw(node, element, pos)
    this.hookEvent(node, element)
  }

  readonly onDrawMarkRender: NonNullable<RenderPassOptions['onMarkRender']> = (
    mark,
    element,
    pass,
  ) => {
    this.hookMarkRender(element, mark, pass)
  }

  /** Gives a text the classes and widgets of the marked ranges, cutting it where they change. */
  readonly renderInlineFlat = (
    node: Node,
    element: Element,
    start: number,
    _offset: number,
    ranges: unknown,
  ): void => {
    if (!node.isText || !element.parentNode) return
    markText(element, start, ranges as ActiveRangeTracker, (piece, offset) =>
      this.splitTextDOM(piece, offset),
    )
  }

  getDrawnDom(node: Node): Element | undefined {
    return node.dom ?? undefined
  }

  getDom(nodeOrElement: Node | Element): Element | undefined {
    return isDom(nodeOrElement)
      ? (nodeOrElement as Element)
      : this.getDrawnDom(nodeOrElement as Node)
  }

  /** A handle of one's own, or the shared one, good until the next call. */
  getPmElement(nodeOrElement: Node | Element, own = false): PmElement | undefined {
    const element = this.getDom(nodeOrElement)
    return own ? PmElement.get(element) : PmElement.fly(element)
  }

  adaptPmElement(nodeOrElement: Node | Element): PmElement | undefined {
    return PmElement.adapt(this.getDom(nodeOrElement))
  }

  applyOffsetSize(element: Element, offset?: number | null, size?: number | null): void {
    if (offset != null) writeOffset(element, offset)
    if (size != null) writeSize(element, size)
  }

  linkDOM(node: Node, element: Element): void {
    node.setDOM(element)
    for (let at: Element | undefined = firstSegment(element); at; at = nextSegment(at)) {
      ensureRecord(at).node = node
    }
  }

  /** Cuts a text element in two. The second one is given back; it has no place in the page yet. */
  splitTextDOM(element: Element, offset: number): Element | undefined {
    const rest = splitTextElement(element, offset)
    if (!rest) return undefined
    // These plugins keep data about each text element.
    for (const name of ['line_breaker', 'font'] as const) {
      this.pm.getPlugin(name)?.onSplitText(element, offset, rest)
    }
    return rest
  }

  /** Draws a node by itself, outside the document: the element doesn't stand for a node of it. */
  renderNode(node: Node, options?: RenderPassOptions): Element {
    const renderer = node.schema.getDomRenderer()
    const { children } = renderer.renderNode(node, this.ensureDomRenderOptions(options))
    if (children.length !== 1) {
      throw new Error(`Not support multi-element for node ${node.name}.`)
    }
    return children[0]!
  }

  renderFragment(fragment: Fragment, options?: RenderPassOptions): DocumentFragment {
    const renderer = this.pm.schema.getDomRenderer()
    return renderer.renderFragment(fragment, this.ensureDomRenderOptions(options))
  }

  /** Like `renderFragment`, with a pause after each of its nodes. */
  *renderInSteps(
    fragment: Fragment,
    options?: RenderPassOptions,
  ): Generator<void, DocumentFragment> {
    const container = this.pm.root.createDocumentFragment()
    yield* this.pm.schema.getDomRenderer().getFragmentGenerator(fragment, container, {
      ...this.ensureDomRenderOptions(options),
      progressiveRenderContent: true,
    })
    return container
  }

  renderText(text: string, marks?: MarkSet, options?: RenderPassOptions): Element {
    return this.renderNode(this.pm.schema.text(text, marks), options)
  }

  ensureDomRenderOptions(options?: RenderPassOptions): RenderPassOptions {
    return looseDrawingOptions(this, this.onChildContainer, options)
  }
}
