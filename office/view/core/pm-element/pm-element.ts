import { isElementNode } from '#office/model/dom/node-kinds.ts'
import { elementOf } from '#office/model/dom/tree.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import { blockerPaddingOf, removeBlockerPadding, setBlockerPadding } from './blocker-padding.ts'
import { pmElementAround } from './children.ts'
import { setContentHeight } from './content-height.ts'
import type { ElementData } from './element-data.ts'
import { readOffset, readSize, writeOffset, writeSize } from './element-kinds.ts'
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
  storePadding,
  updateContentSize,
} from './element-sizes.ts'
import { PmElementTree } from './pm-element-tree.ts'
import * as segments from './segments.ts'
import { carrySpans, spansBefore } from './table-height.ts'

/** The methods that take one value, for `sync`. */
type SetterName = {
  [Name in keyof PmElement]: PmElement[Name] extends (value: never) => void ? Name : never
}[keyof PmElement]

let shared: PmElement | undefined

/**
 * The handle through which layout reads and changes a drawn element. All it holds is the element; what is
 * known of that is kept in the element's record. So handles cost little, and one may be pointed at one
 * element after the other. Apps that embed the engine use them, too: some methods are there for these alone.
 *
 * A node that was cut by a page's end has several elements, its segments. `set…` and `update…` change this element alone,
 * `sync…` all segments of its node.
 */
export class PmElement extends PmElementTree {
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
    return PmElement.get(pmElementAround(elementOf(node)), instance)
  }

  static linkSegment(first: Element | undefined, second: Element | undefined): void {
    segments.linkSegment(first, second)
  }

  /** Forgets all that is known of the element, and lets go of it. Other segments of its node still point to it. */
  clear(): void {
    dropRecord(this.dom)
    this.reset(this.dom.ownerDocument.body)
  }

  /** What is known of the element. The record is made if there is none yet. */
  key(): ElementRecord {
    return ensureRecord(this.dom)
  }

  /** Calls a setter on every segment, such as `sync('setOffset', 3)`. */
  sync<Name extends SetterName>(name: Name, value: Parameters<PmElement[Name]>[0]): void {
    for (const segment of this.getAllSegments()) {
      const handle = new PmElement(segment)
      const method = handle[name] as (value: unknown) => void
      method.call(handle, value)
    }
  }

  // What is known of the node and by plugins

  getDatas(): Readonly<Partial<ElementData>> | undefined {
    return peekRecord(this.dom)?.data
  }

  getData<Name extends keyof ElementData>(name: Name): ElementData[Name] | undefined {
    return this.getDatas()?.[name]
  }

  setData<Name extends keyof ElementData>(name: Name, value: ElementData[Name] | undefined): void {
    const record = this.key()
    record.data ??= {}
    record.data[name] = value
  }

  /** Sets the value of this element alone, unlike other `sync…` methods. Answers whether it was another one. */
  syncData<Name extends keyof ElementData>(
    name: Name,
    value: ElementData[Name] | undefined,
  ): boolean {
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

  /** For `force`, here and below, see `paddingWidthOf`. */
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
    carrySpans(this.dom, previous ? spansBefore(previous) : [])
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
    // The element is a copy with the source's styles, among them the room for what floats over the page there.
    if (from.savedPaddingTop !== undefined) {
      const { style } = this.dom as HTMLElement
      style.paddingTop = from.savedPaddingTop
      style.marginTop = ''
    }
  }
}
