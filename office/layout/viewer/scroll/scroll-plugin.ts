/*
 * Keeps the view informed of the size and offsets of what it stands in, and scrolls until a target
 * shows. Events of the browser lead to `#updateClientSize` and `#updateOffsets`, which compare
 * with the stored values, store new ones and then dispatch. In the other direction, `scroll` sorts
 * targets by kind and hands them on; selections and rectangles end in `#showRect`, which gets the
 * amount from `computeScrollDelta`. The scroll methods move the scroller around the current
 * selection, whatever the target, and do nothing where that container isn't drawn.
 */
import { throttle } from 'es-toolkit'
import type { Point } from '#common/point.ts'
import type { Size } from '#common/size.ts'
import type { BoundingBox } from '#office/drawing/math/bounding-box.ts'
import { Subscription } from '#office/model/lists/handler-list.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { SelectionRange } from '#office/model/selection/selection-range.ts'
import type { ScrollerInfo } from '#office/schema/containers/independent-scroller.ts'
import type { PluginSubscriptions } from '#office/view/core/plugin-host/editor-plugin.ts'
import { computeScrollDelta, type ScrollFrame, type ScrollOptions } from './scroll-delta.ts'
import { ScrollPluginBase } from './scroll-plugin-base.ts'
import { getFrameOffset, Scroller } from './scroller.ts'

declare module '#office/view/core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly scroll: ScrollPlugin
  }
}

/**
 * These names have to agree with those in `pluginSubscriptions`, and the parameters with what the
 * dispatches below pass: the new value first, then the former one.
 */
declare module '#office/view/core/view/view-events.ts' {
  interface ViewListeners {
    scrollClientSizeChange: (size: Size, old: Size) => void
    scrollOffsetsChange: (offsets: Point, old: Point) => void
    scroll: () => void
  }
}

export interface ScrollPluginOptions {
  /** what the view stands in; the window when absent */
  readonly defaultScrollerInfo?: ScrollerInfo | Element
}

/**
 * Anything to bring into sight: a position, a selection, an element or a rectangle. `left` and `top` alone say how far from
 * the start to scroll to, `x` and `y` by how many px to scroll on.
 */
export type ScrollTarget =
  | number
  | MultiSelection
  | { getBoundingClientRect(): BoundingBox }
  | Partial<BoundingBox>
  | Partial<Point>
  | null
  | undefined

/** ms between two reports of a size that keeps changing */
const reportInterval = 16

/** Scrolls what the view stands in, and tells the view of it. */
export class ScrollPlugin extends ScrollPluginBase<ScrollPluginOptions> {
  static override readonly pluginName = 'scroll'

  static override get pluginSubscriptions(): PluginSubscriptions {
    return {
      scrollClientSizeChange: new Subscription(),
      scrollOffsetsChange: new Subscription(),
      scroll: new Subscription(),
    }
  }

  /**
   * Without an option this is the body, which `Scroller` treats as the window.
   */
  readonly #scroller = new Scroller(toInfo(this.options.defaultScrollerInfo ?? this.pm.root.body))
  scrollClientSize: Size = { width: 0, height: 0 }
  scrollOffsets: Point = { x: 0, y: 0 }

  override bindEvents(): void {
    const draw = this.pm.getPlugin('draw')
    if (draw) {
      this.bindEvent(draw, 'event', keepWheelInside, this, { checker: 'IndependentScroller' })
    }
    const { dom, eventTarget } = this.#scroller
    const onScroll = () => this.#updateOffsets(true)
    eventTarget.addEventListener('scroll', onScroll, { passive: true })
    // The throttle also runs after the last of a burst of calls, so the final size is reported
    // even if it comes within the interval.
    const report = throttle(() => this.#updateClientSize(), reportInterval)
    const observer = new ResizeObserver(report)
    observer.observe(dom)
    // Without the cancel, a delayed report could still reach the view after the plugin has
    // stopped.
    this.monStopper(() => {
      eventTarget.removeEventListener('scroll', onScroll)
      observer.disconnect()
      report.cancel()
    })
    // Both start from zeros, so listeners hear of the first size and offsets where these differ
    // from zero. No `scroll` is sent for it, as nothing has moved.
    this.#updateClientSize()
    this.#updateOffsets(false)
  }

  #updateClientSize(): void {
    const old = this.scrollClientSize
    const { clientWidth: width, clientHeight: height } = this.#scroller.dom
    // The observer also calls when it starts and when the client size has stayed the same; such
    // calls end here.
    if (width === old.width && height === old.height) return
    this.scrollClientSize = { width, height }
    this.pm.dispatchEvent('scrollClientSizeChange', this.scrollClientSize, old)
  }

  #updateOffsets(isScrolling: boolean): void {
    const old = this.scrollOffsets
    const { x, y } = this.#scroller.offsets
    if (x !== old.x || y !== old.y) {
      // Stored before the dispatch, so that a listener that asks for the offsets gets the new
      // ones. It is a new object, which leaves `old` as it was.
      this.scrollOffsets = { x, y }
      this.pm.dispatchEvent('scrollOffsetsChange', this.scrollOffsets, old)
    }
    // Sent for each scroll event, even if the offsets are the same, and after the change of
    // offsets has been told.
    if (isScrolling) this.pm.dispatchEvent('scroll')
  }

  getScrollClientSize(): Size {
    return this.scrollClientSize
  }

  getScrollOffsets(): Point {
    return this.scrollOffsets
  }

  getDefaultScrollerInfo(): Required<ScrollerInfo> {
    return this.#scroller
  }

  /** What scrolls the position, that of the selection when absent. Nothing where it isn't drawn. */
  getActiveScrollerInfo($pos?: ResolvedPos): Required<ScrollerInfo> | undefined {
    return this.#findScroller($pos)
  }

  /**
   * Looks for the nearest container that scrolls by itself. With no position and no selection, or
   * outside of such a container, the default scroller is the answer.
   */
  #findScroller($pos = this.pm.currentSelection?.$from()): Scroller | undefined {
    const container = $pos?.findNode('IndependentScroller')
    if (!container) return this.#scroller
    const info = container.dom && container.type.getScrollerInfo(container.dom)
    // Falling back to the default scroller here would move the wrong thing, so callers get nothing
    // and leave it at that.
    if (!info) return undefined
    const { threshold, margin } = this.#scroller
    // What the container says of itself comes last and so wins over the values of the default
    // scroller.
    return new Scroller({ threshold, margin, ...info })
  }

  getScrollerRect(element: Element): BoundingBox {
    return new Scroller({ dom: element }).getRect()
  }

  /** Whether the rectangle is out of sight, or not where the options want it. */
  shouldScroll(
    target: BoundingBox,
    rect: BoundingBox,
    threshold: number,
    margin: number,
    options?: ScrollOptions,
  ): boolean {
    // Both rectangles have to be in the same coordinates, since no offset of frames is added here
    // as it is in `#showRect`.
    const { x, y } = computeScrollDelta(target, { rect, threshold, margin }, options)
    return x !== 0 || y !== 0
  }

  // The promises are for callers that wait; nothing is left to do once one of these has returned.

  async scroll(target: ScrollTarget, options: ScrollOptions = {}): Promise<void> {
    if (target == null) return
    if (typeof target === 'number') {
      // A bare position becomes an empty text selection there, and nothing happens if there is no
      // such type of selection.
      const text = SelectionRange.getSelectionType('text')?.create(this.pm.doc, target)
      const selection = text?.toMultiSelection()
      if (selection) await this.scrollWithSelection(selection, options)
    } else if ('isMultiSelection' in target) {
      await this.scrollWithSelection(target, options)
    } else if ('getBoundingClientRect' in target) {
      await this.scrollWithClientRect(target.getBoundingClientRect(), options)
    } else if (hasNumber(target, 'right', 'bottom')) {
      // A DOMRect has numbers for `x` and `y` too, so this has to be asked before them, or a
      // rectangle would be taken for an amount to scroll by.
      await this.scrollWithClientRect(target as BoundingBox, options)
    } else if (hasNumber(target, 'x', 'y')) {
      const { x = 0, y = 0 } = target as Partial<Point>
      await this.scrollBy(x, y)
    } else if (hasNumber(target, 'left', 'top')) {
      const { left, top } = target as Partial<BoundingBox>
      await this.scrollTo(left, top)
    }
  }

  async scrollTo(left?: number, top?: number): Promise<void> {
    const scroller = this.#findScroller()
    if (!scroller) return
    const frame = getFrameOffset(this.pm.root, scroller.dom)
    const { x, y } = scroller.offsets
    // Turns a place into an amount: with no frames between, a `top` of 120 at an offset of 300
    // scrolls by -180. A side that is left out stays where it is.
    scroller.scrollBy(
      left === undefined ? 0 : left + frame.x - x,
      top === undefined ? 0 : top + frame.y - y,
    )
  }

  async scrollBy(x: number, y: number): Promise<void> {
    this.#findScroller()?.scrollBy(x, y)
  }

  async scrollWithClientRect(target: BoundingBox, options?: ScrollOptions): Promise<void> {
    const scroller = this.#findScroller()
    if (scroller) this.#showRect(scroller, target, options)
  }

  async scrollWithSelection(selection: MultiSelection, options: ScrollOptions = {}): Promise<void> {
    if (!this.isSelectionScrollable(selection)) return
    const scroller = this.#findScroller()
    const rect = scroller && this.getSelectionRect(selection, options)
    if (!rect) return
    // An edge from the caller goes before that of headings. Naming the edge doesn't force
    // anything: a heading already in sight stays where it is.
    const edge = options.edge ?? (this.#startsInHeading(selection) ? 'top' : undefined)
    this.#showRect(scroller, rect, { ...options, edge })
  }

  #showRect(scroller: Scroller, target: BoundingBox, options?: ScrollOptions): void {
    const { x, y } = getFrameOffset(this.pm.root, scroller.dom)
    const { left, top, right, bottom } = target
    // The target is measured in the document of the view, the frame in that of the scroller. With
    // an iframe 200 px down, a top of 40 counts as 240.
    const moved = { left: left + x, top: top + y, right: right + x, bottom: bottom + y }
    const { threshold, margin } = scroller
    const frame: ScrollFrame = { rect: scroller.getRect(), threshold, margin }
    const delta = computeScrollDelta(moved, frame, options)
    scroller.scrollBy(delta.x, delta.y)
  }

  /** Headings are scrolled to the top, so that the text below them is in view. */
  #startsInHeading(selection: MultiSelection): boolean {
    // The attribute is read from the parent of the start of the selection, so one that merely ends
    // in a heading doesn't count.
    if (this.pm.schema.name !== 'document' || !selection.is('Text')) return false
    return Boolean(selection.$from().parent.getAttrValue('headingId'))
  }

  /** Selecting table cells in an editor keeps the table where it is. */
  isSelectionScrollable(selection: MultiSelection): boolean {
    return !(selection.is('Cell') && this.pm.getMode() === 'editor')
  }
}

export class DocumentScrollPlugin extends ScrollPlugin {
  /** Page numbers and texts of styles aren't shown where they are drawn, so there is no place to scroll to. */
  override isSelectionScrollable(selection: MultiSelection): boolean {
    const isElsewhere = selection.is('PageNumber') || selection.is('CustomText')
    return !isElsewhere && super.isSelectionScrollable(selection)
  }
}

function toInfo(scroller: ScrollerInfo | Element): ScrollerInfo {
  // Elements have no `dom` property, which tells the two apart.
  return 'dom' in scroller ? scroller : { dom: scroller }
}

function hasNumber(target: object, ...names: readonly string[]): boolean {
  // One number is enough, as `{ y: 40 }` is a full target for scrolling down.
  return names.some(name => typeof Reflect.get(target, name) === 'number')
}

/**
 * Shared by all elements: adding the same function to an element again has no effect, so listeners
 * don't pile up.
 */
const stopPropagation = (event: Event): void => event.stopPropagation()

function keepWheelInside(_node: Node, element: Element): void {
  // Wheel events end at the element and don't reach handlers further out, while the browser still
  // scrolls it. "mousewheel" is the older name of the event.
  for (const name of ['wheel', 'mousewheel']) {
    element.addEventListener(name, stopPropagation, { passive: true })
  }
}
