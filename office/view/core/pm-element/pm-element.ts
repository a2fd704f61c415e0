import { isElementNode } from '#office/model/dom/node-kinds.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import { blockerPaddingOf, removeBlockerPadding, setBlockerPadding } from './blocker-padding.ts'
import {
  findChildContainer,
  firstPmChild,
  lastPmChild,
  nextPmSibling,
  pmElementAround,
  pmParent,
  previousPmSibling,
  setChildContainer,
} from './children.ts'
import {
  isContentElement,
  isLineElement,
  isOffsetElement,
  isPageElement,
  isPmElement,
  isTextElement,
  readOffset,
  readSize,
  writeOffset,
  writeSize,
} from './element-kinds.ts'
import {
  dropRecord,
  type ElementRecord,
  ensureRecord,
  heightOf,
  peekRecord,
  type SidePair,
  sumOf,
} from './element-record.ts'
import {
  isPaddedBySegment,
  paddingHeightOf,
  paddingWidthOf,
  setContentHeight,
  storePadding,
  updateContentSize,
} from './element-sizes.ts'
import { PmElementTextIterator } from './pm-element-iterator.ts'
import * as segments from './segments.ts'
import { carrySpans, spansBefore } from './table-height.ts'
import { stepsFrom, type Visitor, walk } from './walk.ts'

/** A child node's element and where the node stands among its siblings. */
export interface ElementInfo {
  readonly dom: Element
  readonly offset: number
  readonly size: number
  readonly index: number
}

/** The methods that take one value, for `sync`. */
type SetterName = {
  [Name in keyof PmElement]: PmElement[Name] extends (value: never) => void ? Name : never
}[keyof PmElement]

let shared: PmElement | undefined

/**
 * The handle through which layout reads and changes a drawn element. All it holds is the element; what is
 * known of that is kept in the element's record. So handles cost little, and one may be pointed at one
 * element after the other.
 */
export class PmElement {
  dom: Element
  #childContainer: Element | undefined

  constructor(dom: Element) {
    this.dom = dom
  }

  /** A handle for the element: the given one, pointed there, or a new one. */
  static get(
    element: globalThis.Node | null | undefined,
    instance?: PmElement,
  ): PmElement | undefined {
    if (!element || !isElementNode(element)) return undefined
    if (!instance) return new PmElement(element)
    if (instance.dom !== element) instance.reset(element)
    return instance
  }

  /** The shared handle, good until the next call. */
  static fly(
    element: globalThis.Node | null | undefined,
    instance?: PmElement,
  ): PmElement | undefined {
    if (!element) return undefined
    shared ??= new PmElement(element.ownerDocument!.body)
    return PmElement.get(element, instance ?? shared)
  }

  /** For the nearest element around the node, or the node itself, that layout knows. */
  static adapt(
    node: globalThis.Node | null | undefined,
    instance?: PmElement,
  ): PmElement | undefined {
    if (!node) return undefined
    return PmElement.get(pmElementAround(isElementNode(node) ? node : node.parentElement), instance)
  }

  static linkSegment(first: Element | undefined, second: Element | undefined): void {
    segments.linkSegment(first, second)
  }

  reset(element?: Element): void {
    if (element) this.dom = element
    this.#childContainer = undefined
  }

  /** Forgets all that is known of the element. The links of its neighbours stay. */
  clear(): void {
    dropRecord(this.dom)
    this.reset(this.dom.ownerDocument.body)
  }

  key(): ElementRecord {
    return ensureRecord(this.dom)
  }

  /** Calls the method on every segment. */
  sync<Name extends SetterName>(name: Name, value: Parameters<PmElement[Name]>[0]): void {
    for (const segment of this.getAllSegments()) {
      const handle = new PmElement(segment)
      const method = handle[name] as (value: unknown) => void
      method.call(handle, value)
    }
  }

  // Kinds

  isPmElement(): boolean {
    return isPmElement(this.dom)
  }

  isPmContent(): boolean {
    return isContentElement(this.dom)
  }

  isOffsetElement(): boolean {
    return isOffsetElement(this.dom)
  }

  isNodeElement(): boolean {
    return isOffsetElement(this.dom) && !isLineElement(this.dom)
  }

  isPseudoElement(): boolean {
    return isPageElement(this.dom)
  }

  isPageElement(): boolean {
    return isPageElement(this.dom)
  }

  isLineElement(): boolean {
    return isLineElement(this.dom)
  }

  isTextElement(): boolean {
    return isTextElement(this.dom)
  }

  isInlineObjectElement(): boolean {
    return this.dom.getAttribute('data-orli-inline-wrapper') === 'non_text'
  }

  isUnwrappedInlineElement(): boolean {
    return this.dom.hasAttribute('data-orli-inline')
  }

  isFirstSegment(): boolean {
    return segments.isFirstSegment(this.dom)
  }

  isLastSegment(): boolean {
    return segments.nextSegment(this.dom) === undefined
  }

  // Around and inside this segment

  childContainer(): Element | undefined {
    this.#childContainer ??= findChildContainer(this.dom)
    return this.#childContainer
  }

  getChildContainer(): Element | undefined {
    return this.childContainer()
  }

  setChildContainer(container: Element): void {
    setChildContainer(this.dom, container)
    this.#childContainer = container
  }

  parentNode(): Element | undefined {
    return pmParent(this.dom)
  }

  firstChild(): Element | undefined {
    const container = this.childContainer()
    return container && firstPmChild(container)
  }

  lastChild(): Element | undefined {
    const container = this.childContainer()
    return container && lastPmChild(container)
  }

  child(index: number): Element | undefined {
    return stepsFrom(this.firstChild(), index, nextPmSibling)
  }

  previousSibling(): Element | undefined {
    return previousPmSibling(this.dom)
  }

  nextSibling(): Element | undefined {
    return nextPmSibling(this.dom)
  }

  /** That many siblings on, or back when negative. */
  sibling(count: number): Element | undefined {
    return stepsFrom(this.dom, Math.abs(count), count < 0 ? previousPmSibling : nextPmSibling)
  }

  childCount(): number {
    let count = 0
    for (let at = this.firstChild(); at; at = nextPmSibling(at)) count++
    return count
  }

  /** The function may take the child out of the page. With `stopOnResult` the first result ends the walk. */
  forEach<R>(
    visit: Visitor<Element, R>,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    return walk(this.firstChild(), nextPmSibling, visit, receiver, stopOnResult)
  }

  /** Like `forEach`, over everything in the child container, texts and decorations too. */
  forEachDOM<R>(
    visit: Visitor<ChildNode, R>,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    const first = this.childContainer()?.firstChild ?? undefined
    return walk(first, node => node.nextSibling ?? undefined, visit, receiver, stopOnResult)
  }

  // The elements of the child nodes, in all segments

  forEachElement<R>(
    visit: (element: Element, index: number, iterator: PmElementTextIterator) => R,
    receiver?: unknown,
    stopOnResult = false,
  ): R | undefined {
    const iterator = new PmElementTextIterator(this.dom)
    let index = 0
    for (let at = iterator.next(); at; at = iterator.next()) {
      const result = visit.call(receiver, at, index++, iterator)
      if (stopOnResult && result != null) return result
    }
    return undefined
  }

  elementChildCount(): number {
    let count = 0
    this.forEachElement(() => count++)
    return count
  }

  firstElementChild(): Element | undefined {
    return new PmElementTextIterator(this.dom).dom
  }

  lastElementChild(): Element | undefined {
    return new PmElementTextIterator(this.dom).end()
  }

  elementChild(index: number): Element | undefined {
    return this.elementInfoAtIndex(index)?.dom
  }

  /** The child that the offset lies in, or with a negative bias ends at. `bound`: else the last child. */
  elementInfoAtOffset(
    offset: number,
    { bias = 1, bound = false }: { readonly bias?: number; readonly bound?: boolean } = {},
  ): ElementInfo | undefined {
    let last: ElementInfo | undefined
    const found = this.forEachElement(
      (dom, index) => {
        last = infoOf(dom, index)
        const end = last.offset + last.size
        return end > offset || (end === offset && bias < 0) ? last : undefined
      },
      undefined,
      true,
    )
    return found ?? (bound ? last : undefined)
  }

  elementInfoAtIndex(wanted: number): ElementInfo | undefined {
    return this.forEachElement(
      (dom, index) => (index === wanted ? infoOf(dom, index) : undefined),
      undefined,
      true,
    )
  }

  // Segments

  getPrevSegment(): Element | undefined {
    return segments.previousSegment(this.dom)
  }

  getNextSegment(): Element | undefined {
    return segments.nextSegment(this.dom)
  }

  /** That many segments on, or back when negative. */
  getSegment(count: number): Element | undefined {
    const next = count < 0 ? segments.previousSegment : segments.nextSegment
    return stepsFrom(this.dom, Math.abs(count), next)
  }

  getFirstSegment(): Element {
    return segments.firstSegment(this.dom)
  }

  getLastSegment(): Element {
    return segments.lastSegment(this.dom)
  }

  getAllSegments(): Element[] {
    return segments.allSegments(this.dom)
  }

  /** The segment of this node that the element is or lies in. */
  getContainingSegment(element: Element): Element | undefined {
    const chain = new Set(this.getAllSegments())
    let at: Element | null = element
    while (at && !chain.has(at)) at = at.parentElement
    return at ?? undefined
  }

  insertNextSegment(element: Element): void {
    const next = this.getNextSegment()
    segments.linkSegment(this.dom, element)
    segments.linkSegment(element, next)
  }

  removeNextSegment(): void {
    const next = this.getNextSegment()
    if (next) segments.clearSegment(next)
  }

  clearSegment(): void {
    segments.clearSegment(this.dom)
  }

  forAll<R>(
    visit: (segment: Element) => R,
    receiver?: unknown,
    stopOnResult = false,
  ): R | undefined {
    for (const segment of this.getAllSegments()) {
      const result = visit.call(receiver, segment)
      if (stopOnResult && result != null) return result
    }
    return undefined
  }

  /** Takes out all segments and forgets them and what is in them. */
  removeAll(): void {
    segments.removeAll(this.dom)
  }

  // What is known of the node and by plugins

  getDatas(): Record<string, unknown> | undefined {
    return peekRecord(this.dom)?.data
  }

  getData<V = unknown>(name: string): V | undefined {
    return this.getDatas()?.[name] as V | undefined
  }

  setData(name: string, value: unknown): void {
    const record = this.key()
    record.data ??= {}
    record.data[name] = value
  }

  /** Whether the value was another one. */
  syncData(name: string, value: unknown): boolean {
    if (this.getData(name) === value) return false
    this.setData(name, value)
    return true
  }

  getVersion(): number {
    return peekRecord(this.dom)?.version ?? 0
  }

  bumpVersion(): void {
    this.key().version = this.getVersion() + 1
  }

  getOffset(): number {
    return readOffset(this.dom) ?? 0
  }

  setOffset(offset: number): void {
    writeOffset(this.dom, offset)
  }

  syncOffset(offset: number): void {
    this.forAll(segment => writeOffset(segment, offset))
  }

  getSize(): number {
    return readSize(this.dom) ?? 0
  }

  setSize(size: number): void {
    writeSize(this.dom, size)
  }

  syncSize(size: number): void {
    this.forAll(segment => writeSize(segment, size))
  }

  getNode(): Node | undefined {
    return peekRecord(this.dom)?.node
  }

  getNodeType(): NodeType | undefined {
    return this.getNode()?.type
  }

  setNode(node: Node): void {
    this.key().node = node
  }

  syncNode(node: Node): void {
    this.forAll(segment => {
      ensureRecord(segment).node = node
    })
  }

  // Sizes in px

  getLeftPaddingWidth(): number {
    return this._getPaddingWidth()?.[0] ?? 0
  }

  getRightPaddingWidth(): number {
    return this._getPaddingWidth()?.[1] ?? 0
  }

  getTopPaddingHeight(): number {
    return this._getPaddingHeight()?.[0] ?? 0
  }

  getBottomPaddingHeight(): number {
    return this._getPaddingHeight()?.[1] ?? 0
  }

  getPaddingWidth(): number {
    return sumOf(this._getPaddingWidth())
  }

  getPaddingHeight(): number {
    return sumOf(this._getPaddingHeight())
  }

  _getPaddingWidth(): SidePair | undefined {
    return peekRecord(this.dom)?.paddingWidth
  }

  _setPaddingWidth(width: SidePair): void {
    this.key().paddingWidth = width
  }

  _getPaddingHeight(): SidePair | undefined {
    return peekRecord(this.dom)?.paddingHeight
  }

  _setPaddingHeight(height: SidePair): void {
    this.key().paddingHeight = height
  }

  calcPaddingWidth(force?: boolean): SidePair | undefined {
    return paddingWidthOf(this.dom, force)
  }

  calcPaddingHeight(force?: boolean): SidePair | undefined {
    return paddingHeightOf(this.dom, force)
  }

  updatePaddingSize(force?: boolean): void {
    storePadding(this.dom, this.calcPaddingWidth(force), this.calcPaddingHeight(force))
  }

  syncPaddingSize(force?: boolean): void {
    const width = this.calcPaddingWidth(force)
    const height = this.calcPaddingHeight(force)
    const node = this.getNode()
    const isBySegment = node !== undefined && isPaddedBySegment(node)
    this.forAll(segment => {
      if (!isBySegment) storePadding(segment, width, height)
      else storePadding(segment, paddingWidthOf(segment, force), paddingHeightOf(segment, force))
    })
  }

  getContentWidth(): number {
    return peekRecord(this.dom)?.contentWidth ?? 0
  }

  getContentHeight(): number {
    return peekRecord(this.dom)?.contentHeight ?? 0
  }

  getWidth(): number {
    return this.getContentWidth() + this.getPaddingWidth()
  }

  getHeight(): number {
    return heightOf(this.dom)
  }

  _setContentWidth(width: number): void {
    this.key().contentWidth = width
  }

  _setContentHeight(height: number): void {
    setContentHeight(this.dom, height)
  }

  updateContentSize(): void {
    updateContentSize(this.dom)
  }

  syncContentSize(): void {
    this.forAll(updateContentSize)
  }

  /** After the content was drawn or changed. */
  syncDrawSize(): void {
    if (!this.getNodeType()?.needHeightCalculating) return
    this.syncPaddingSize()
    this.syncContentSize()
  }

  updateTableRowSpanInfo(): void {
    const previous = this.previousSibling()
    carrySpans(this.dom, previous ? spansBefore(previous) : [], setContentHeight)
  }

  getBlockerPadding(): number {
    return blockerPaddingOf(this.dom)
  }

  setBlockerPadding(amount?: number): void {
    setBlockerPadding(this.dom, amount)
  }

  removeBlockerPadding(): void {
    removeBlockerPadding(this.dom)
  }

  /** Takes over what is known of the element that this one continues on the next page. */
  setClonedInfo(source: Element): void {
    const from = peekRecord(source)
    this.setOffset(readOffset(source) ?? 0)
    this.setSize(readSize(source) ?? 0)
    if (!from) return
    const record = this.key()
    record.node = from.node ?? record.node
    record.contentWidth = from.contentWidth
    record.contentHeight = from.contentHeight
    record.aside = from.aside
    storePadding(this.dom, from.paddingWidth, from.paddingHeight)
    if (from.savedPaddingTop !== undefined) {
      const { style } = this.dom as HTMLElement
      style.paddingTop = from.savedPaddingTop
      style.marginTop = ''
    }
  }
}

function infoOf(dom: Element, index: number): ElementInfo {
  return { dom, offset: readOffset(dom) ?? 0, size: readSize(dom) ?? 0, index }
}
