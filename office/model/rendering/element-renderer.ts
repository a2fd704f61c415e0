import { getDocument } from '../dom/documents.ts'
import { isElementNode } from '../dom/node-kinds.ts'
import type { Mark } from '../marks/mark.ts'
import type { Node } from '../nodes/node.ts'
import type { RenderPassOptions } from './render-pass-options.ts'
import type { RenderSpec, RenderTarget } from './render-spec.ts'
import { buildStructure, type RenderedStructure } from './render-structure.ts'
import { isTargetMatch } from './render-targets.ts'
import { innermost } from './shared-marks.ts'

/** Makes the elements of single nodes and marks for one target, such as the screen or the clipboard. */
export abstract class ElementRenderer {
  readonly options: RenderPassOptions
  readonly target: RenderTarget
  readonly doc: Document
  readonly renderInlineFlat: boolean
  /** how many items of each list were copied so far, by level */
  listCountMap: Map<string, number[]> | undefined
  readonly #isDisplay: boolean

  constructor(options: RenderPassOptions) {
    // Types are handed this very record, and read the target from it.
    options.target ??= 'general'
    this.options = options
    this.target = options.target
    this.doc = getDocument(options)
    this.renderInlineFlat = options.renderInlineFlat !== false
    this.#isDisplay = this.isTarget('display')
  }

  /** What holds the children of the element `root` has been made. */
  protected abstract onChildContainer(container: Element, root: Element): void

  protected abstract onMarkRender(mark: Mark, element: Element): void

  getTarget(): RenderTarget {
    return this.target
  }

  isTarget(query: string): boolean {
    return isTargetMatch(this.target, query)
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

  /** Only on the clipboard may something be left out because its type renders nothing. */
  renderStructure(spec: RenderSpec | null | undefined | false): RenderedStructure | null {
    if (!spec) {
      if (this.#isDisplay) throw new RangeError('Given render structure should exist.')
      return null
    }
    const structure = buildStructure(spec, this.doc)
    const { dom, childContainer } = structure
    if (childContainer) this.onChildContainer(childContainer, dom as Element)
    return structure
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
    // Off. A text has one mark of each type, so there is nothing around it to turn off.
    if (mark.getAttrValue(type.valueKey) === false && type.is('ToggleableCss')) return null
    const structure = this.renderMarkStructure(mark)
    if (!structure) return null
    const { dom } = structure
    if (!isElementNode(dom)) throw new Error('The render result of `Mark` must be `Element`.')
    this.onMarkRender(mark, dom)
    return dom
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

  wrapInlineSpan(content: Element | Text): Element {
    const span = this.doc.createElement('span')
    span.appendChild(content)
    return span
  }
}

/** A drawing that text stands above and below of, never beside. */
function isBreakDrawing(node: Node): boolean {
  if (node.isText || !node.is('Drawing')) return false
  return node.getAttrValue<{ alignment?: unknown }>('config')?.alignment === 'break'
}
