import { positiveModulo } from '#common/positive-modulo.ts'
import type { FillDirection } from '../../model/plugin/editing-plugins.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { Span } from '../../range/span.ts'
import { RunBuilder } from '../../shared/line-runs.ts'
import type { CopiedRule } from './copied-block.ts'

type Grid<Value> = readonly (readonly Value[])[]

/**
 * The cells over which a block is repeated. The rows between them that a filter hides keep what they have. A fill
 * upwards or to the left repeats the block from the target's end, where the two meet.
 */
export class FillTarget {
  readonly range: SheetRange
  readonly rows: readonly number[]
  readonly cols: readonly number[]
  /** Undefined where the block is pasted, and not filled on from its own place. */
  readonly direction: FillDirection | undefined

  constructor(range: SheetRange, rows: readonly number[], direction: FillDirection | undefined) {
    this.range = range
    this.rows = rows
    this.cols = range.listCols()
    this.direction = direction
  }

  /** Which of the `height` rows of the block comes to a row of the target. Both are counted from the top. */
  rowOfBlock(row: number, height: number): number {
    return positiveModulo(this.direction === 'up' ? row - this.rows.length : row, height)
  }

  colOfBlock(col: number, width: number): number {
    return positiveModulo(this.direction === 'left' ? col - this.cols.length : col, width)
  }

  /** One entry for each cell of the target */
  spread<Value>(block: Grid<Value>): [row: number, col: number, value: Value][] {
    return this.rows.flatMap((row, y) => {
      const line = block[this.rowOfBlock(y, block.length)]!
      return this.cols.map((col, x): [number, number, Value] => {
        return [row, col, line[this.colOfBlock(x, line.length)]!]
      })
    })
  }

  /** The target without its hidden rows */
  listAreas(): SheetRange[] {
    if (this.rows.length === this.range.getHeight()) return [this.range]
    const [, left, , right] = this.range.toArray()
    return new RunBuilder(this.rows)
      .getResult()
      .map(({ from, to }) => new SheetRange(from, left, to, right))
  }

  /** The cells of the target that get a rule of the block. A block without `data` is as large as the target. */
  placeRule({ ranges }: CopiedRule, data: Grid<unknown>): SheetRange[] {
    const { rows, cols } = this
    const [height, width] = [data.length || rows.length, data[0]?.length || cols.length]
    return ranges.flatMap(([top, left, bottom, right]) => {
      const across = findRuns(cols, x => isBetween(left, this.colOfBlock(x, width), right))
      const down = findRuns(rows, y => isBetween(top, this.rowOfBlock(y, height), bottom))
      return down.flatMap(run =>
        across.map(side => new SheetRange(run.from, side.from, run.to, side.to)),
      )
    })
  }
}

const isBetween = (first: number, place: number, last: number) => first <= place && place <= last

/** The lines whose places pass, as far as they are neighbours together */
function findRuns(lines: readonly number[], test: (place: number) => boolean): readonly Span[] {
  return new RunBuilder(lines.filter((_, place) => test(place))).getResult()
}
