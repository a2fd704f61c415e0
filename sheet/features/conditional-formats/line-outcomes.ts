import type { Axis } from '../../range/coord.ts'
import { isReferenceToken } from '../../syntax/range-group-token.ts'
import { getParts } from '../../syntax/rewrite-references.ts'
import { tokenizeFormula } from '../../syntax/token-list.ts'

/** What plans and calendars test days with. Unlike `ROW`, say, these give the same wherever they are called. */
const placeless: ReadonlySet<string> = new Set(
  `ABS AND DATE DAY DAYS EDATE EOMONTH IF INT ISBLANK ISNUMBER ISOWEEKNUM ISTEXT LEN MAX MIN MOD MONTH
  NOT OR ROUND TODAY TRUNC WEEKDAY WEEKNUM XOR YEAR`.split(/\s+/),
)

/**
 * What a rule's formula gives for whole columns, or rows: one that reads nothing but the day above a
 * cell, as `E$4=TODAY()` does, gives the same for all cells below that day. Plans of projects have
 * thousands of them.
 */
export class LineOutcomes {
  /** The lines whose cells all have the same outcome; undefined where each has its own. */
  #axis: Axis | undefined
  /**
   * The rows that the formula reads where columns share their outcomes, or the columns where rows do. The cells in
   * them are tested each for itself: such a cell reads itself, and nothing reports its change to the rest of its
   * line.
   */
  #read: ReadonlySet<number> = new Set()
  readonly #outcomes = new Map<number, boolean>()

  get areShared(): boolean {
    return this.#axis !== undefined
  }

  setFormula(formula: string): void {
    this.clear()
    const byCol = findLinesRead(formula, 'row')
    const byRow = byCol ? undefined : findLinesRead(formula, 'col')
    this.#axis = byCol ? 'col' : byRow && 'row'
    this.#read = byCol ?? byRow ?? new Set()
  }

  /** Undefined as long as no cell of the line was tested. */
  get(row: number, col: number): boolean | undefined {
    const line = this.#findLine(row, col)
    return line === undefined ? undefined : this.#outcomes.get(line)
  }

  set(row: number, col: number, holds: boolean): void {
    const line = this.#findLine(row, col)
    if (line !== undefined) this.#outcomes.set(line, holds)
  }

  clear(): void {
    this.#outcomes.clear()
  }

  #findLine(row: number, col: number): number | undefined {
    if (this.#axis === undefined) return undefined
    const [line, across] = this.#axis === 'col' ? [col, row] : [row, col]
    return this.#read.has(across) ? undefined : line
  }
}

/**
 * The rows that a formula reads, or the columns. Undefined where these differ from cell to cell, or where the outcome
 * may differ even so.
 */
function findLinesRead(formula: string, axis: Axis): ReadonlySet<number> | undefined {
  const lines = new Set<number>()
  for (const token of tokenizeFormula(formula)) {
    if (token.isVariable()) return undefined
    if (token.isFunction() && !placeless.has(token.getText().toUpperCase())) return undefined
    if (!isReferenceToken(token) || !token.isRange()) continue
    const [part, end] = getParts(token)
    const isFixed = axis === 'row' ? part?.isRowAbs : part?.isColAbs
    // Of a range, a cell may read what lies beside it.
    if (end || !isFixed) return undefined
    lines.add(part![axis]!)
  }
  return lines
}
