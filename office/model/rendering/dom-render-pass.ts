import { getDocument } from '../dom/documents.ts'
import { isElementNode, isTextNode } from '../dom/node-kinds.ts'
import { firstElementDescendant } from '../dom/tree.ts'
import type { Mark } from '../marks/mark.ts'
import type { Fragment } from '../nodes/fragment.ts'
import type { Node } from '../nodes/node.ts'
import { ClipboardLists } from './clipboard-lists.ts'
import { renderDomSpec } from './render-dom-spec.ts'
import type { RenderChange, RenderPassOptions, RenderRecord } from './render-pass-options.ts'
import type { RenderSpec, RenderTarget } from './render-spec.ts'

export type RenderContainer = Element | DocumentFragment

/** Asked whenever a child goes into the fragment's own container. */
type ContainerPicker = (child: Node, offset: number, index: number) => RenderContainer

/** Nothing is drawn before the next record is asked for. */
export type RenderSequence = Generator<RenderRecord, void>

interface FragmentOptions {
  /** the content comes later than its parent, child by child */
  readonly isProgressive?: boolean
  /** who asks for records takes those without an element for what they are */
  readonly canPause?: boolean
  /** the first child to draw; those before it have been drawn */
  readonly first?: number
}

/** What is drawn of a node at once, and the records still to come. */
interface Rendering {
  readonly first: RenderRecord
  readonly rest: RenderSequence | null
}

export interface RenderedStructure {
  readonly dom: globalThis.Node
  /** the element with the content hole */
  readonly childContainer: Element | null
}

/** Positions in a node from which on drawing it may take a phone longer than a frame. */
const largeSize = 100

const targetGroups: Readonly<Record<string, readonly RenderTarget[]>> = {
  major: ['editor', 'viewer'],
  minor: ['general', 'clipboard'],
  display: ['editor', 'viewer', 'general'],
}

/**
 * Draws one node or fragment once. Children are complete before their parent is attached, unless
 * the options let a node's content come later.
 */
export class DomRenderPass {
  readonly options: RenderPassOptions
  readonly target: RenderTarget
  readonly doc: Document
  readonly overrideChildContainer: RenderPassOptions['overrideChildContainer']
  readonly filterContentProgressiveRenderable: (node: Node) => boolean
  readonly renderInlineFlat: boolean
  /** how many items of each list were copied so far, by level */
  listCountMap: Map<string, number[]> | undefined
  readonly #isDisplay: boolean

  constructor(options: RenderPassOptions = {}) {
    options.target ??= 'general'
    this.options = options
    this.target = options.target
    this.doc = getDocument(options)
    this.overrideChildContainer = options.overrideChildContainer
    this.filterContentProgressiveRenderable = toPredicate(
      options.filterContentProgressiveRenderable,
    )
    this.renderInlineFlat = options.renderInlineFlat !== false
    this.#isDisplay = this.isTarget('display')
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

  /** Goes on with a node whose element has its children up to `first`. */
  static renderMore(
    node: Node,
    element: Element,
    container: Element,
    first: number,
    options: RenderPassOptions = {},
  ): RenderSequence {
    const { pos = 0, offset = 0 } = options
    return new DomRenderPass(options).renderMore(node, element, container, first, pos, offset)
  }

  static isTargetMatch(target: RenderTarget, query: string): boolean {
    const group = Object.hasOwn(targetGroups, query) ? targetGroups[query] : undefined
    return group ? group.includes(target) : target === query
  }

  getTarget(): RenderTarget {
    return this.target
  }

  isTarget(query: string): boolean {
    return DomRenderPass.isTargetMatch(this.target, query)
  }

  getListCounts(listId: string): number[] {
    this.listCountMap ??= new Map()
    let counts = this.listCountMap.get(listId)
    if (!counts) {
      counts = []
      this.listCountMap.set(listId, counts)
    }
    return counts
  }

  /** Only the clipboard does without what renders as nothing. */
  renderStructure(spec: RenderSpec | null | undefined | false): RenderedStructure | null {
    if (!spec) {
      if (this.#isDisplay) throw new RangeError('Given render structure should exist.')
      return null
    }
    let childContainer: Element | null = null
    const dom = renderDomSpec(spec, this.doc, (element, structure, slot, firstChildSlot) => {
      if (childContainer) {
        throw new RangeError('Each structure must have at most one content hole.')
      }
      childContainer = element
      if (slot > firstChildSlot || slot < structure.length - 1) {
        throw new RangeError('Content hole must be the only child of its parent node.')
      }
    })
    if (childContainer) this.onChildContainer(childContainer, dom as Element)
    return { dom, childContainer }
  }

  renderNodeStructure(node: Node): RenderedStructure | null {
    const structure = this.renderStructure(node.type.toDOM(node, this.options))
    if (structure && this.#isDisplay && node.isLeaf !== (structure.childContainer === null)) {
      throw new Error(`The render result must match the content expression in node ${node.name}.`)
    }
    return structure
  }

  renderMarkStructure(mark: Mark): RenderedStructure | null {
    const structure = this.renderStructure(mark.type.toDOM(mark, this.options))
    if (structure?.childContainer) {
      throw new Error(
        `There must not be child container in the render result of mark ${mark.name}.`,
      )
    }
    return structure
  }

  renderMark(mark: Mark): Element | null {
    const { type } = mark
    if (this.target === 'clipboard' && !type.copyable) return null
    if (mark.getAttrValue(type.valueKey) === false && type.is('ToggleableCss')) return null
    const structure = this.renderMarkStructure(mark)
    if (!structure) return null
    const { dom } = structure
    if (!isElementNode(dom)) throw new Error('The render result of `Mark` must be `Element`.')
    this.onMarkRender(mark, dom)
    return dom
  }

  onChildContainer(container: Element, root: Element): void {
    this.options.onChildContainer?.(container, root)
  }

  onMarkRender(mark: Mark, element: Element): void {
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

  wrapInline(node: Node, element: Element): Element {
    const marked = this.renderInlineFlat ? this.wrapInlineMarksFlat(node, element) : element
    return isBreakDrawing(node) ? marked : this.wrapInlineSpan(marked)
  }

  /** The first mark ends up outermost. */
  wrapInlineMarksFlat(node: Node, element: Element): Element {
    const { marks } = node
    let wrapped = element
    for (let i = marks.length - 1; i >= 0; i--) {
      const outer = this.renderMark(marks[i]!)
      if (!outer) continue
      innermost(outer).appendChild(wrapped)
      wrapped = outer
    }
    return wrapped
  }

  wrapInlineSpan(element: Element): Element {
    const span = this.doc.createElement('span')
    span.appendChild(element)
    return span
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
    inSteps?: boolean,
  ): Rendering {
    const rendering = this.doRenderNode(node, pos, offset, inSteps)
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

  renderMore(
    node: Node,
    element: Element,
    container: Element,
    first: number,
    pos: number,
    offset: number,
  ): RenderSequence {
    const picker = () => this.getChildContainer(node, element, container)
    const options = { isProgressive: true, canPause: true, first }
    const content = this.renderFragment(node.content, picker, pos + 1, options)
    const size = node.selfSize + sizeOfFirst(node.getContent(), first)
    return this.#followContent({ node, dom: element, pos, size }, element, offset, content)
  }

  doRenderNode(node: Node, pos: number, offset: number, inSteps?: boolean): Rendering {
    return node.isText
      ? this.doRenderTextNode(node, pos, offset)
      : this.doRenderNonTextNode(node, pos, offset, inSteps)
  }

  doRenderTextNode(node: Node, pos: number, offset: number): Rendering {
    const structure = this.renderNodeStructure(node)
    if (!structure) return complete(node, null, pos)
    const element = isTextNode(structure.dom) ? this.#wrapText(structure.dom) : structure.dom
    if (!isElementNode(element)) {
      throw new Error('The render result of `TextNode` must be `Text` or `Element`.')
    }
    return complete(node, this.onRender(node, element, pos, offset), pos)
  }

  #wrapText(text: Text): Element {
    const span = this.doc.createElement('span')
    span.appendChild(text)
    return span
  }

  /**
   * Draws and attaches a node that is drawn whole but takes long, such as a table row with tables in it. The
   * records without an element are mere pauses; nothing shows of the node before it is complete. Its place is asked
   * for then: meanwhile, what stands before it may have filled the page.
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

  doRenderNonTextNode(
    node: Node,
    pos: number,
    offset: number,
    inSteps = this.isContentProgressiveRenderable(node),
  ): Rendering {
    const { dom, content } = this.#openNode(node, pos, offset, inSteps)
    if (!content) return complete(node, dom, pos)
    let size = node.selfSize
    if (!inSteps) {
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

  /**
   * Every child's element is attached first, in order; then comes the content that was put off. A child that
   * is drawn in steps has its content before the next one is attached.
   */
  *doRenderFragmentBy(
    fragment: Fragment,
    start: number,
    picker: ContainerPicker,
    { isProgressive = false, canPause = false, first: firstIndex = 0 }: FragmentOptions = {},
  ): RenderSequence {
    const filterSteppable = isProgressive ? this.options.filterSteppable : undefined
    const { onBeforeRender } = this.options
    const children = fragment.content
    const deferred: RenderSequence[] = []
    let offset = sizeOfFirst(children, firstIndex)
    for (let index = firstIndex; index < children.length; index++) {
      const child = children[index]!
      const pos = start + offset
      onBeforeRender?.(child)
      const inSteps = filterSteppable?.(child) || undefined
      if (canPause && !inSteps && this.#isLarge(child)) {
        const at = offset
        yield* this.#attachLarge(child, () => picker(child, at, index), pos, offset)
        offset += child.nodeSize
        continue
      }
      const container = picker(child, offset, index)
      const { first, rest } = this.#attachNode(child, container, pos, offset, inSteps)
      if (rest && !inSteps) deferred.push(rest)
      yield first
      if (rest && inSteps) yield* rest
      offset += child.nodeSize
    }
    for (const rest of deferred) yield* rest
  }

  /** Of paragraphs, whose letters count as positions, those are large that hold text boxes. */
  #isLarge(node: Node): boolean {
    if (node.nodeSize <= largeSize || this.isContentProgressiveRenderable(node)) return false
    return !node.isTextblock || node.getContent().some(child => !child.isLeaf)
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

  renderFragmentInlineFlat(
    fragment: Fragment,
    picker: ContainerPicker,
    pos: number,
    options?: FragmentOptions,
  ): RenderSequence {
    return this.doRenderFragmentBy(fragment, pos, picker, options)
  }

  /** Neighbours share the elements of the marks that they both begin with. */
  renderFragmentInline(fragment: Fragment, picker: ContainerPicker, pos: number): RenderSequence {
    let open: { readonly mark: Mark; readonly container: RenderContainer }[] = []
    return this.doRenderFragmentBy(fragment, pos, (child, offset, index) => {
      const { marks } = child
      const firstNew = open.findIndex(({ mark }, i) => !marks[i]?.eq(mark))
      if (firstNew !== -1) open = open.slice(0, firstNew)
      let container = open.at(-1)?.container ?? picker(child, offset, index)
      for (const mark of marks.slice(open.length)) {
        const element = this.renderMark(mark)
        if (element) {
          container.appendChild(element)
          container = innermost(element)
        }
        open.push({ mark, container })
      }
      return container
    })
  }
}

function complete(node: Node, dom: Element | null, pos: number): Rendering {
  return { first: { node, dom, pos, size: node.nodeSize }, rest: null }
}

function sizeOfFirst(nodes: readonly Node[], count: number): number {
  let size = 0
  for (let index = 0; index < count; index++) size += nodes[index]!.nodeSize
  return size
}

function innermost(element: Element): Element {
  return firstElementDescendant(element) ?? element
}

/** A drawing that text stands above and below of, never beside. */
function isBreakDrawing(node: Node): boolean {
  if (node.isText || !node.is('Drawing')) return false
  return node.getAttrValue<{ alignment?: unknown }>('config')?.alignment === 'break'
}

function toPredicate(
  filter: RenderPassOptions['filterContentProgressiveRenderable'],
): (node: Node) => boolean {
  if (typeof filter === 'function') return filter
  return filter ? node => node.is(filter) : () => false
}
