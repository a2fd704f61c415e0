import { PageBudget } from '#common/painting/page-budget.ts'
import type { NodeJson } from '../../document-json.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import type { PageSetup } from './page-setup.ts'

/**
 * The share of its budget below which a page isn't followed to its end: it and the next ones count as one page then. Most
 * texts never come to so much on all of their pages together.
 */
const hardlyAny = 0.1

/** Follows a text from page to page, as only those near the view are drawn: each has a budget to itself. */
export class PaintedPages {
  readonly #page: PageSetup
  /** of the page that is read */
  #whole: PageBudget
  /** the part of it that the block or row which is read may take */
  #budget: PageBudget
  /** how many of the body's blocks were measured */
  #measured = 0
  /** px that they fill since much was painted */
  #filled = 0
  /** `breakPage` has ended the pages above the last break already. */
  #isBroken = false
  /** The rows that `followRow` has counted: `follow` comes to their table once more when all of it is read. */
  readonly #measuredRows = new WeakSet<NodeJson>()

  constructor(page: PageSetup, budget = new PageBudget('The first page', page)) {
    this.#page = page
    this.#whole = budget
    this.#budget = budget
  }

  /** of the block that is read, on its page: blocks, and the rows of tables, are laid out one by one */
  get budget(): PageBudget {
    return this.#budget
  }

  /** The paragraph that is read goes on on the next page, as a block by itself. */
  breakPage(): void {
    this.#endPage()
    this.#isBroken = true
    this.#budget = this.#whole.ofObject()
  }

  /** `blocks` are those of the body so far. */
  follow(blocks: readonly NodeJson[], usual: UsualLook): void {
    if (this.#isBroken) {
      const pageStart = blocks.findLastIndex(({ type }) => type === 'page_break') + 1
      this.#measured = Math.max(this.#measured, pageStart)
      this.#isBroken = false
    }
    for (; this.#measured < blocks.length; this.#measured++) {
      const block = blocks[this.#measured]!
      if (block.type === 'page_break') this.#endPage()
      // A table was followed row by row if its first row was.
      else if (!this.#measuredRows.has(block.content?.[0] ?? block)) this.#fill(block, usual)
    }
    this.#budget = this.#whole.ofObject()
  }

  /** `row` is the last one so far of a table that is still being read. */
  followRow(row: NodeJson, usual: UsualLook): void {
    this.#measuredRows.add(row)
    this.#fill({ type: 'table', content: [row] }, usual)
    this.#budget = this.#whole.ofObject()
  }

  /** Finding where a page ends takes time. It matters only where much is painted, which few texts have. */
  #fill(block: NodeJson, usual: UsualLook): void {
    if (this.#whole.spentShare < hardlyAny) {
      this.#filled = 0
      return
    }
    this.#filled += blocksHeight([block], this.#page.contentWidth, usual)
    if (this.#filled >= this.#page.contentHeight) this.#endPage()
  }

  #endPage(): void {
    this.#filled = 0
    this.#whole = new PageBudget(`The page of paragraph ${this.#measured + 1}`, this.#page)
  }
}
