import type { NodeJson } from '../../document-json.ts'
import { PaintBudget } from '../../drawing/paint-budget.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import type { PageSetup } from './page-setup.ts'

/**
 * Each page of a text has a budget to itself, as only those near the view are painted. Its blocks, and the rows of
 * its tables, are laid out one by one.
 */
export class PaintedPages extends PaintBudget {
  readonly #page: PageSetup
  /** how many of the body's blocks were measured */
  #measured = 0
  /** px that they fill since much was painted */
  #filled = 0
  readonly #measuredRows = new WeakSet<NodeJson>()

  constructor(page: PageSetup) {
    super(page)
    this.#page = page
  }

  /** `blocks` are those of the body so far. */
  follow(blocks: readonly NodeJson[], usual: UsualLook): void {
    this.layOutAnew()
    for (; this.#measured < blocks.length; this.#measured++) {
      const block = blocks[this.#measured]!
      if (block.type === 'page_break') this.#endPage()
      else if (!this.#measuredRows.has(block.content?.[0] ?? block)) this.#fill(block, usual)
    }
  }

  /** `row` is the last one so far of a table that is still being read. */
  followRow(row: NodeJson, usual: UsualLook): void {
    this.layOutAnew()
    this.#measuredRows.add(row)
    this.#fill({ type: 'table', content: [row] }, usual)
  }

  /** Finding where a page ends takes time. It matters only where much is painted, which few texts have. */
  #fill(block: NodeJson, usual: UsualLook): void {
    if (this.isFresh) {
      this.#filled = 0
      return
    }
    this.#filled += blocksHeight([block], this.#page.contentWidth, usual)
    if (this.#filled >= this.#page.contentHeight) this.#endPage()
  }

  #endPage(): void {
    this.#filled = 0
    this.startAnew()
  }
}
