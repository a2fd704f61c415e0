import { isElementNode, isTextNode } from '../dom/node-kinds.ts'
import type { Mark } from '../marks/mark.ts'
import type { Fragment } from '../nodes/fragment.ts'
import type { Node } from '../nodes/node.ts'
import { TypeBase } from '../schema/type-base.ts'
import { emptyObject } from '../values/empty.ts'
import { ClipboardLists } from './clipboard-lists.ts'
import { ElementRenderer } from './element-renderer.ts'
import type { RenderChange, RenderPassOptions, RenderRecord } from './render-pass-options.ts'
import type { RenderContainer } from './render-spec.ts'
import { isTargetMatch } from './render-targets.ts'
import { SharedMarks } from './shared-marks.ts'

/** Gives the element to which a child is attached. */
type ContainerPicker = (child: Node, offset: number, index: number) => RenderContainer

/** Nothing is drawn before the next record is asked for. */
export type RenderSequence = Generator<RenderRecord, void>

interface FragmentOptions {
  /** the content comes later than its parent, child by child */
  readonly isProgressive?: boolean
  /** records without an element may come in between, as mere pauses */
  readonly canPause?: boolean
  /** the first child to draw; those before it have been drawn */
  readonly firstIndex?: number
}

/** What is drawn of a node at once, and the records still to come. */
interface Rendering {
  readonly first: RenderRecord
  readonly rest: RenderSequence | null
}

/**
 * When the content of a child is drawn:
 * - "whole": before the child is attached
 * - "paused": the same, but with pauses, because it takes long
 * - "next": after the child is attached, before its next sibling is
 * - "last": after all siblings are attached
 */
type ContentTurn = 'whole' | 'paused' | 'next' | 'last'

/** With more positions than that, drawing a node may take a phone longer than a frame. */
const largeSize = 100

/**
 * Draws one node or fragment once. Children are complete before their parent is attached, unless
 * the options let a node's content come later.
 */
export class DomRenderPass extends ElementRenderer {
  readonly overrideChildContainer: RenderPassOptions['overrideChildContainer']
  readonly filterContentProgressiveRenderable: (node: Node) => boolean

  constructor(options: RenderPassOptions = {}) {
    super(options)
    this.overrideChildContainer = options.overrideChildContainer
    this.filterContentProgressiveRenderable = TypeBase.ensureFilter(
      options.filterContentProgressiveRenderable,
    )
  }

  static renderFragment(
    fragment: Fragment,
    container: RenderContainer,
    options: RenderPassOptions = {},
  ): RenderSequence {
    return new DomRenderPass(options).renderFragment(fragment, container, options.pos ?? 0)
  }

  static renderNode(
    node: Node,
    container: RenderContainer,
    options: RenderPassOptions = {},
  ): RenderSequence {
    const { pos = 0, offset = 0 } = options
    return new DomRenderPass(options).renderNode(node, container, pos, offset)
  }

  static readonly isTargetMatch = isTargetMatch

  override onChildContainer(container: Element, root: Element): void {
    this.options.onChildContainer?.(container, root)
  }

  override onMarkRender(mark: Mark, element: Element): void {
    this.options.onMarkRender?.(mark, element, this)
  }

  /** The element that stands for the node in its parent. */
  onRender(node: Node, element: Element, pos: number, offset: number): Element {
    const { onRender, onAfterRender } = this.options
    const own = onRender ? onRender(node, element, pos, offset, this) : element
    const wrapped = node.isInline ? this.wrapInline(node, own) : own
    return onAfterRender ? onAfterRender(node, wrapped, pos, offset, this) : wrapped
  }

  onChange(node: Node, element: Element, pos: number, offset: number, change?: RenderChange): void {
    this.options.onChange?.(node, element, pos, offset, change, this)
  }

  onAfterChildRender(node: Node, element: Element, pos: number, offset: number): void {
    const { onAfterChildRender, renderInlineFlat, ranges } = this.options
    onAfterChildRender?.(node, element, pos, offset, this)
    if (typeof renderInlineFlat === 'function' && node.isInline) {
      renderInlineFlat(node, element, pos, offset, ranges)
    }
  }

  /** Draws the node and attaches it to the parent element. */
  *renderNode(node: Node, parent: RenderContainer, pos: number, offset: number): RenderSequence {
    const { first, rest } = this.#attachNode(node, parent, pos, offset)
    yield first
    if (rest) yield* rest
  }

  #attachNode(
    node: Node,
    parent: RenderContainer,
    pos: number,
    offset: number,
    isWhole = !this.isContentProgressiveRenderable(node),
  ): Rendering {
    const rendering = this.doRenderNode(node, pos, offset, isWhole)
    const { first, rest } = rendering
    const { dom } = first
    if (!dom) return rendering

    parent.appendChild(dom)
    this.onChange(node, dom, pos, offset)
    if (rest) return { first, rest: this.#followContent(first, dom, offset, rest) }
    this.onAfterChildRender(node, dom, pos, offset)
    return rendering
  }

  /** Passes on what is drawn inside an attached node, and tells the node's hooks of it. */
  *#followContent(
    { node, pos, size }: RenderRecord,
    element: Element,
    offset: number,
    content: RenderSequence,
  ): RenderSequence {
    let done = size
    for (const record of content) {
      if (record.dom) {
        const change = {
          node: record.node,
          dom: record.dom,
          pos: record.pos,
          offset: record.pos - pos - 1,
        }
        this.onChange(node, element, pos, offset, change)
      }
      done += record.size
      if (done === node.nodeSize) this.onAfterChildRender(node, element, pos, offset)
      yield record
    }
  }

  /**
   * Goes on with a node of the root that is partly drawn: its element has those of the children before the index `first`.
   */
  renderMore(
    node: Node,
    element: Element,
    container: Element,
    { first, pos }: { readonly first: number; readonly pos: number },
  ): RenderSequence {
    const picker = () => this.getChildContainer(node, element, container)
    const options = { isProgressive: true, canPause: true, firstIndex: first }
    const content = this.renderFragment(node.content, picker, pos + 1, options)
    const size = node.selfSize + node.offsetAt(first)
    // In the root, a node's offset is its position.
    return this.#followContent({ node, dom: element, pos, size }, element, pos, content)
  }

  /** With `isWhole` the content is drawn at once, except for what the options put off inside it. */
  doRenderNode(node: Node, pos: number, offset: number, isWhole: boolean): Rendering {
    return node.isText
      ? this.doRenderTextNode(node, pos, offset)
      : this.doRenderNonTextNode(node, pos, offset, isWhole)
  }

  doRenderTextNode(node: Node, pos: number, offset: number): Rendering {
    const structure = this.renderNodeStructure(node)
    if (!structure) return complete(node, null, pos)
    const element = isTextNode(structure.dom) ? this.wrapInlineSpan(structure.dom) : structure.dom
    if (!isElementNode(element)) {
      throw new Error('The render result of `TextNode` must be `Text` or `Element`.')
    }
    return complete(node, this.onRender(node, element, pos, offset), pos)
  }

  /**
   * Draws and attaches a node that is drawn whole but takes long, such as a table row with tables in it. The records
   * without an element are mere pauses: the node isn't shown before it is complete. Its parent is looked up only then,
   * because what stands before it may have filled the page meanwhile.
   */
  *#attachLarge(
    node: Node,
    findParent: () => RenderContainer,
    pos: number,
    offset: number,
  ): RenderSequence {
    const { dom, content } = this.#openNode(node, pos, offset, true)
    const pause = { node, dom: null, pos, size: 0 }
    if (content) for (const _ of content) yield pause
    if (dom) {
      findParent().appendChild(dom)
      this.onChange(node, dom, pos, offset)
      this.onAfterChildRender(node, dom, pos, offset)
    }
    yield complete(node, dom, pos).first
  }

  doRenderNonTextNode(node: Node, pos: number, offset: number, isWhole: boolean): Rendering {
    const { dom, content } = this.#openNode(node, pos, offset, !isWhole)
    if (!content) return complete(node, dom, pos)
    let size = node.selfSize
    if (isWhole) {
      // The first records are those of the children, one each: nothing pauses in between.
      for (let i = 0; i < node.childCount; i++) size += content.next().value?.size ?? 0
    }
    return { first: { node, dom, pos, size }, rest: size === node.nodeSize ? null : content }
  }

  /** The node's element, and what draws its content into it. */
  #openNode(
    node: Node,
    pos: number,
    offset: number,
    canPause: boolean,
  ): { readonly dom: Element | null; readonly content?: RenderSequence } {
    const structure = this.renderNodeStructure(node)
    if (!structure) return { dom: null }
    const { dom: root, childContainer } = structure
    if (!isElementNode(root)) {
      throw new Error(`The render result of non-text node ${node.name} must be \`Element\`.`)
    }
    const dom = this.onRender(node, root, pos, offset)
    if (!childContainer || node.isEmpty || this.options.filterUnseen?.(node)) return { dom }
    const container = this.overrideChildContainer
      ? () => this.getChildContainer(node, root, childContainer)
      : childContainer
    const isProgressive = this.isContentProgressiveRenderable(node)
    const options = { isProgressive, canPause }
    return { dom, content: this.renderFragment(node.content, container, pos + 1, options) }
  }

  getChildContainer(node: Node, root: Element, container: Element): Element {
    return this.overrideChildContainer?.(node, root, container) ?? container
  }

  isContentProgressiveRenderable(node: Node): boolean {
    return !node.isLeaf && this.filterContentProgressiveRenderable(node) && !node.is('RootType')
  }

  renderFragment(
    fragment: Fragment,
    container: RenderContainer | ContainerPicker,
    pos: number,
    options?: FragmentOptions,
  ): RenderSequence {
    const picker = typeof container === 'function' ? container : () => container
    if (!fragment.firstChild?.isInline) {
      return this.renderFragmentBlocks(fragment, picker, pos, options)
    }
    return this.renderInlineFlat
      ? this.renderFragmentInlineFlat(fragment, picker, pos, options)
      : this.renderFragmentInline(fragment, picker, pos)
  }

  /** Attaches the children in order, then draws the content that was put off. */
  *doRenderFragmentBy(
    fragment: Fragment,
    start: number,
    picker: ContainerPicker,
    options: FragmentOptions = emptyObject,
  ): RenderSequence {
    const { onBeforeRender } = this.options
    const { firstIndex = 0 } = options
    const children = fragment.content
    const deferred: RenderSequence[] = []
    let nextOffset = firstIndex > 0 ? fragment.offsetAt(firstIndex) : 0
    for (let index = firstIndex; index < children.length; index++) {
      const child = children[index]!
      const offset = nextOffset
      const pos = start + offset
      nextOffset += child.nodeSize
      onBeforeRender?.(child)
      const turn = this.#contentTurn(child, options)
      if (turn === 'paused') {
        yield* this.#attachLarge(child, () => picker(child, offset, index), pos, offset)
        continue
      }
      const container = picker(child, offset, index)
      const { first, rest } = this.#attachNode(child, container, pos, offset, turn === 'whole')
      yield first
      if (rest && turn === 'next') yield* rest
      else if (rest) deferred.push(rest)
    }
    for (const rest of deferred) yield* rest
  }

  #contentTurn(child: Node, { isProgressive, canPause }: FragmentOptions): ContentTurn {
    if (isProgressive && this.options.filterSteppable?.(child)) return 'next'
    if (this.isContentProgressiveRenderable(child)) return 'last'
    return canPause && isLarge(child) ? 'paused' : 'whole'
  }

  renderFragmentBlocks(
    fragment: Fragment,
    picker: ContainerPicker,
    pos: number,
    options?: FragmentOptions,
  ): RenderSequence {
    if (this.target !== 'clipboard') {
      return this.doRenderFragmentBy(fragment, pos, picker, options)
    }
    const lists = new ClipboardLists(this)
    return this.doRenderFragmentBy(fragment, pos, (child, offset, index) =>
      lists.containerFor(child, () => picker(child, offset, index)),
    )
  }

  /** Each child gets mark elements of its own, see `wrapInline`. */
  renderFragmentInlineFlat(
    fragment: Fragment,
    picker: ContainerPicker,
    pos: number,
    options?: FragmentOptions,
  ): RenderSequence {
    return this.doRenderFragmentBy(fragment, pos, picker, options)
  }

  /** Neighbours with the same marks share their elements. */
  renderFragmentInline(fragment: Fragment, picker: ContainerPicker, pos: number): RenderSequence {
    const marks = new SharedMarks(mark => this.renderMark(mark))
    return this.doRenderFragmentBy(fragment, pos, (child, offset, index) =>
      marks.containerFor(child, () => picker(child, offset, index)),
    )
  }
}

function complete(node: Node, dom: Element | null, pos: number): Rendering {
  return { first: { node, dom, pos, size: node.nodeSize }, rest: null }
}

/** Long paragraphs count only if they hold text boxes: each of their letters is a position. */
function isLarge(node: Node): boolean {
  if (node.nodeSize <= largeSize) return false
  return !node.isTextblock || node.getContent().some(child => !child.isLeaf)
}
