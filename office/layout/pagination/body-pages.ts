import type { Node } from '#office/model/nodes/node.ts'
import type { EditAreaType } from '#office/schema/containers/edit-area.ts'
import type { DrawPlugin } from '#office/view/core/draw/draw-plugin.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { moveNodes } from './filling/split-element.ts'
import { setPageNote } from './page-notes.ts'

/** The elements of a drawn body's pages, of which there always is one, and its blocks that have no page yet. */
export class BodyPages {
  /** the body's own, which holds the pages */
  readonly element: Element
  /** Holds blocks until pages are filled: browsers take longer to change what is on the page already. */
  readonly drawn: Element
  readonly #node: Node
  readonly #draw: DrawPlugin
  readonly #pages: Element[] = []

  constructor(node: Node, element: Element, draw: DrawPlugin) {
    this.#node = node
    this.element = element
    this.#draw = draw
    this.drawn = element.ownerDocument.createElement('div')
    this.#add()
  }

  get count(): number {
    return this.#pages.length
  }

  /** A negative index counts from the end. */
  at(index: number): Element | undefined {
    return this.#pages.at(index)
  }

  ensure(index: number): Element {
    while (this.#pages.length <= index) this.#add()
    return this.#pages[index]!
  }

  #add(): void {
    const { type } = this.#node
    const page = this.#draw.renderNode((type as EditAreaType).createPseudoNode(this.#node))
    setPageNote(page, 'page_index', this.#pages.length)
    const last = this.#pages.at(-1)
    if (last) new PmElement(last).insertNextSegment(page)
    this.#pages.push(page)
    new PmElement(this.element).childContainer()!.append(page)
  }

  /** Drops the pages from the index on. */
  dropFrom(index: number): void {
    for (const page of this.#pages.splice(index).reverse()) new PmElement(page).clearSegment()
  }

  /** Puts the blocks that were drawn on the last page. Tells whether there are any. */
  takeDrawn(): boolean {
    const first = this.drawn.firstChild
    if (!first) return false
    const blocks = new DocumentFragment()
    moveNodes(first, null, blocks)
    new PmElement(this.#pages.at(-1)!).childContainer()!.append(blocks)
    return true
  }
}
