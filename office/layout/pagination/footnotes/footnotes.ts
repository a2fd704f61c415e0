import { sortBy } from 'es-toolkit'
import type { Node } from '#office/model/nodes/node.ts'
import { readOffset } from '#office/view/core/pm-element/element-kinds.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { allSegments, lastSegment, nextSegment } from '#office/view/core/pm-element/segments.ts'
import { idsIn, type ReferencePlace, referencesIn } from './reference-places.ts'

/** All that is said below one number, in blocks as the text has them. */
export interface Footnote {
  /** the first segment of each */
  readonly blocks: readonly Element[]
}

export type FootnotesById = ReadonlyMap<string, Footnote>

const none: FootnotesById = new Map()

/** What stands at the foot of a page */
interface PageFoot {
  readonly element: HTMLElement
  readonly height: number
  /** the last block here, if it goes on on the next page */
  readonly cut: Element | undefined
  /** the blocks behind it, which the next page begins with or goes on with */
  readonly waiting: readonly Element[]
}

export const footClass = 'orli-o-doc-pm-page-footnotes'

/** px of the line between the text and its footnotes, with the space around it */
export const separatorHeight = 18

/**
 * The footnotes of a document. Each is drawn in the text, behind the block that refers to it, and taken from there to the
 * page on which the reference is.
 */
export class Footnotes {
  /** by the blocks that refer to them */
  readonly #notes = new Map<Node, Map<string, { readonly blocks: Element[] }>>()
  readonly #drawn = new Set<string>()
  /** by the indexes of their pages */
  readonly #feet = new Map<number, PageFoot>()

  /** The document is drawn anew. */
  clear(): void {
    this.#notes.clear()
    this.#drawn.clear()
    this.#feet.clear()
  }

  /** The footnotes that the block refers to. It may have several segments. */
  of(block: Element): FootnotesById {
    if (this.#notes.size === 0) return none
    const node = peekRecord(block)?.node
    return (node && this.#notes.get(node)) ?? none
  }

  /** Whether all are there that the paragraph refers to: they are drawn after it. */
  areDrawn(paragraph: Node): boolean {
    return referencesIn(paragraph).every(id => this.#drawn.has(id))
  }

  /**
   * Takes the footnotes out of the text that stand in the element. Gives the blocks that refer to them: of one that goes on
   * on other pages, only the segments with such references.
   */
  takeFrom(text: Element): Element[] {
    const taken = new Map<Element, Set<string>>()
    let owner: Node | undefined
    let end = -1
    for (const block of [...text.children]) {
      const node = peekRecord(block)?.node
      const id = node?.attrs.footnote as string | undefined
      if (!node || id === undefined) continue
      const offset = readOffset(block) ?? 0
      // What follows a footnote directly belongs to the same block: looking up from each would take long where there are many.
      if (offset !== end) owner = findReferring(node, offset)
      end = offset + node.nodeSize
      if (!owner?.dom) continue
      this.#add(owner, id, block)
      block.remove()
      taken.set(owner.dom, (taken.get(owner.dom) ?? new Set()).add(id))
    }
    return Array.from(taken, ([block, ids]) => {
      return allSegments(block).filter(part => idsIn(part).some(id => ids.has(id)))
    }).flat()
  }

  #add(owner: Node, id: string, block: Element): void {
    const notes = this.#notes.get(owner) ?? new Map<string, { readonly blocks: Element[] }>()
    const note = notes.get(id) ?? { blocks: [] }
    note.blocks.push(block)
    notes.set(id, note)
    this.#notes.set(owner, notes)
    this.#drawn.add(id)
  }

  /**
   * Puts all footnotes back into the text, each behind the block that refers to it: there they are compared with those of
   * the document that is drawn next. Gives the last segments of these blocks.
   */
  putBack(join: (block: Element) => void): Element[] {
    const referring: Element[] = []
    for (const [{ dom }, notes] of this.#notes) {
      let last = dom && lastSegment(dom)
      if (!last) continue
      referring.push(last)
      const blocks = [...notes.values()].flatMap(note => note.blocks)
      for (const block of sortBy(blocks, [block => readOffset(block) ?? 0])) {
        if (nextSegment(block)) join(block)
        last.after(block)
        last = block
      }
    }
    for (const { element } of this.#feet.values()) element.remove()
    this.clear()
    return referring
  }

  // The feet of pages

  has(page: number): boolean {
    return this.#feet.has(page)
  }

  /** that have any */
  get pages(): readonly number[] {
    return [...this.#feet.keys()]
  }

  /** the element that holds the page's footnotes */
  footOf(page: number): HTMLElement | undefined {
    return this.#feet.get(page)?.element
  }

  /** What the page has no room for, and the next one begins with. */
  rest(page: number): readonly Element[] {
    const { cut, waiting } = this.#feet.get(page) ?? { cut: undefined, waiting: [] }
    const rest = cut && nextSegment(cut)
    return rest ? [rest, ...waiting] : waiting
  }

  /** An element for the blocks that stand below the text. */
  createFoot(text: Element): HTMLElement {
    const element = text.ownerDocument.createElement('div')
    element.className = footClass
    element.style.width = (text as HTMLElement).style.width
    element.style.setProperty('--orli-separator-height', `${separatorHeight}px`)
    return element
  }

  setFoot(page: number, text: Element, foot: PageFoot | undefined): void {
    const before = this.#feet.get(page)
    if (before?.element !== foot?.element) before?.element.remove()
    if (!foot) {
      this.#feet.delete(page)
      return
    }
    // `place` sets the margin only on pages that have changed, and this one may have been filled without any change.
    if (before) foot.element.style.marginTop = before.element.style.marginTop
    text.after(foot.element)
    this.#feet.set(page, foot)
  }

  /**
   * Moves the footnotes down to the end of the page, which has `room` px below its text. Where that is too little, they may
   * cover the last `below` px of the text, which are free. Gives the px from the end of the text to that of the footnotes. Only for
   * pages that have some.
   */
  place(page: number, room: number, below: number): number {
    const { element, height } = this.#feet.get(page)!
    const space = Math.max(room - height, -below)
    element.style.marginTop = `${space}px`
    return space + height
  }
}

/** Those that the place refers to, of the `notes` of its block */
export const notesAt = ({ ids }: ReferencePlace, notes: FootnotesById): Footnote[] =>
  ids.flatMap(id => notes.get(id) ?? [])

/** The block above the footnotes that it refers to */
function findReferring(note: Node, offset: number): Node | undefined {
  const parent = note.getState<Node>('parent')
  if (!parent) return undefined
  let { index } = parent.findIndex(offset)
  while (parent.maybeChild(index)?.attrs.footnote !== undefined) index--
  return parent.maybeChild(index) ?? undefined
}
