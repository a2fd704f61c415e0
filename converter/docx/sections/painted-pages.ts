import type { NodeJson } from '../../document-json.ts'
import { PaintBudget } from '../../drawing/paint-budget.ts'
import type { BaseParagraph } from '../styles/paragraph-formats.ts'
import { blocksHeight } from './blocks-height.ts'
import type { PageSetup } from './page-setup.ts'

/**
 * Each page of a text has a budget to itself, as only those near the view are painted. Its blocks, and the rows of
 * its tables, are laid out one by one.
 */
export class PaintedPages extends PaintBudget {
  readonly #page: PageSetup
  /** how many of the body's blocks were measured */
  #measured = 0
  /** px of the page that they fill */
  #filled = 0
  readonly #measuredRows = new WeakSet<NodeJson>()

  constructor(page: PageSetup) {
    super(page)
    this.#page = page
  }

  /** `blocks` are those of the body so far. */
  follow(blocks: readonly NodeJson[], base: BaseParagraph): void {
    this.layOutAnew()
    for (; this.#measured < blocks.length; this.#measured++) {
      const block = blocks[this.#measured]!
      if (block.type === 'page_break') this.#endPage()
      else if (!this.#measuredRows.has(block.content?.[0] ?? block)) this.#fill(block, base)
    }
  }

  /** `row` is the last one so far of a table that is still being read. */
  followRow(row: NodeJson, base: BaseParagraph): void {
    this.layOutAnew()
    this.#measuredRows.add(row)
    this.#fill({ type: 'table', content: [row] }, base)
  }

  #fill(block: NodeJson, base: BaseParagraph): void {
    this.#filled += blocksHeight([block], this.#page.contentWidth, base)
    if (this.#filled >= this.#page.contentHeight) this.#endPage()
  }

  #endPage(): void {
    this.#filled = 0
    this.startAnew()
  }
}
