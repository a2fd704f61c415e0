import { isDefined } from '#common/is-defined.ts'
import { RowOffsets } from './row-offsets.ts'

export interface DrawnRow {
  readonly key: unknown
  /** px; undefined where the row has no element yet */
  readonly height: number | undefined
}

/** The heights of the rows that were drawn so far. Those that nobody has seen are taken to be like the first. */
export class RowHeights {
  /** px, by the key of the row */
  readonly #measured = new Map<unknown, number>()
  /** px: the mean of the rows that were measured first */
  #usual: number | undefined

  forget(): void {
    this.#measured.clear()
    this.#usual = undefined
  }

  /** Gives true once the usual height is known: all rows that were not drawn yet have another one then. */
  take(rows: readonly DrawnRow[]): boolean {
    for (const { key, height } of rows) if (height !== undefined) this.#measured.set(key, height)
    if (this.#usual !== undefined) return false
    const known = rows.map(({ height }) => height).filter(isDefined)
    if (known.length === 0) return false
    this.#usual = known.reduce((sum, height) => sum + height) / known.length
    return true
  }

  /** Where rows begin that stand below each other. `guess`, in px, is for rows while none was measured. */
  offsetsOf(count: number, keyAt: (position: number) => unknown, guess: number): RowOffsets {
    const usual = this.#usual ?? guess
    if (this.#measured.size === 0) return new RowOffsets(count, () => usual)
    return new RowOffsets(count, position => this.#measured.get(keyAt(position)) ?? usual)
  }
}
