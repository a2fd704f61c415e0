import type { NodeJson } from '../../document-json.ts'
import { PaintBudget } from '../../drawing/paint-budget.ts'
import type { BaseParagraph } from '../styles/paragraph-formats.ts'
import { blocksHeight } from './blocks-height.ts'
import type { PageSetup } from './page-setup.ts'

/** Each page of a text has a budget to itself, as only those near the view are painted. */
export class PaintedPages extends PaintBudget {
  readonly #page: PageSetup
  /** how many of the body's blocks were measured */
  #measured = 0
  /** px of the page that they fill */
  #filled = 0

  constructor(page: PageSetup) {
    super(page)
    this.#page = page
  }

  /** `blocks` are those of the body so far. */
  follow(blocks: readonly NodeJson[], base: BaseParagraph): void {
    for (; this.#measured < blocks.length; this.#measured++) {
      const block = blocks[this.#measured]!
      if (block.type === 'page_break') this.#beginPage()
      else if (block.type !== 'table') this.#fill(block, base)
    }
  }

  /** For each of a table in the body as soon as it is read: the next one may stand on another page. */
  followRow(row: NodeJson, base: BaseParagraph): void {
    this.#fill({ type: 'table', content: [row] }, base)
  }

  #fill(block: NodeJson, base: BaseParagraph): void {
    this.#filled += blocksHeight([block], this.#page.contentWidth, base)
    if (this.#filled >= this.#page.contentHeight) this.#beginPage()
  }

  #beginPage(): void {
    this.#filled = 0
    this.startAnew()
  }
}
