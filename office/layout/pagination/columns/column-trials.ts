import type { ColumnSection } from '#office/schema/containers/column-sections.ts'

/**
 * How often a page may be filled again for its columns: mostly they are right at once. After that, the last one of balanced
 * columns takes what the others have no room for.
 */
const mostTrials = 20

/** Balanced columns without room for their blocks become higher by this, and by twice as much each further time. */
const smallestStep = 4

interface Balance {
  readonly height: number
  readonly step: number
}

/** What a page has learned of its columns by now, each time that it was filled and they had too little room. All lengths are px. */
export class ColumnTrials {
  /** how high these sections are for their columns to end about equally */
  readonly #balances = new Map<ColumnSection, Balance>()
  #leastNotes = 0
  #count = 0

  /** The page may be filled again for its columns. */
  get mayGoOn(): boolean {
    return this.#count < mostTrials
  }

  /** what footnotes took when the page had to be filled again for them: columns leave this room from the start on */
  get leastNotes(): number {
    return this.#leastNotes
  }

  /** Of the section's columns, if these end about equally. */
  balancedHeightOf(section: ColumnSection): number | undefined {
    return this.#balances.get(section)?.height
  }

  /** `height` is what the columns need to take all blocks, as far as that can be told before they are filled. */
  balance(section: ColumnSection, height: number): void {
    if (!this.#balances.has(section)) this.#balances.set(section, { height, step: smallestStep })
  }

  /** Columns had no room for all of their footnotes, which take `notes` px. */
  learnNotes(notes: number): void {
    this.#count++
    this.#leastNotes = notes
  }

  /** Balanced columns had no room for all of their blocks. `hasNext`: the one that was full isn't the last one. */
  learnHeight(section: ColumnSection, hasNext: boolean): void {
    const { height, step } = this.#balances.get(section)!
    this.#count++
    const next = !this.mayGoOn && hasNext ? Number.POSITIVE_INFINITY : height + step
    this.#balances.set(section, { height: next, step: 2 * step })
  }
}
