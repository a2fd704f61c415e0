import { partitionPoint } from '#common/partition-point.ts'
import { type ColAttributes, hasAttributes } from './line-attributes.ts'
import { sheetLimits } from './sheet-limits.ts'

/** Lasts until the next run begins, the last one to the end of the sheet. */
interface Run {
  /** first column, from 1 */
  readonly start: number
  readonly data: ColAttributes | null
}

const lastCol = sheetLimits.cols

/** Columns as snapshots have them: neighbours that are alike in one record. Columns count from 1. */
export class ColSpans {
  readonly #runs: Run[] = [{ start: 1, data: null }]

  /** Gives these columns the record in place of what they had. */
  set(from: number, to: number, data: ColAttributes | null): void {
    // A damaged record may lack a number. Among the runs it would make the others unfindable.
    if (Number.isNaN(from + to)) return
    const start = clampCol(Math.min(from, to))
    const first = this.cutAt(start)
    const next = this.cutAt(clampCol(Math.max(from, to)) + 1)
    const end = next === -1 ? this.#runs.length : next
    this.#runs.splice(first, end - first, { start, data })
  }

  /** Makes a run begin at the column and gives its place in the list, -1 beyond the last column. */
  cutAt(col: number): number {
    const index = this.find(col)
    const run = this.#runs[index]
    if (!run || run.start === col) return index
    this.#runs.splice(index + 1, 0, { start: col, data: run.data })
    return index + 1
  }

  /** The place of the run that the column is in, -1 beyond the last column. */
  find(col: number): number {
    if (col > lastCol) return -1
    return Math.max(partitionPoint(this.#runs, run => run.start <= col) - 1, 0)
  }

  /** The style of the columns after the data is that of the whole sheet. */
  getGlobalStyle(): number {
    return this.#runs.at(-1)?.data?.s ?? 0
  }

  /** A record for each column that differs from the sheet; this list counts from 0. */
  generateCols(colCount: number): (ColAttributes | undefined)[] {
    const sheetStyle = this.getGlobalStyle()
    const cols: (ColAttributes | undefined)[] = []
    this.#runs.forEach(({ start, data }, index) => {
      const end = Math.min(this.#runs[index + 1]?.start ?? lastCol + 1, colCount + 1)
      const { s = 0, ...rest } = data ?? {}
      const record: ColAttributes = s === sheetStyle ? rest : { ...rest, s }
      if (!hasAttributes(record)) return
      for (let col = start; col < end; col++) cols[col - 1] = { ...record }
    })
    return cols
  }
}

function clampCol(col: number): number {
  return Math.min(Math.max(col, 1), lastCol)
}
