import { partitionPoint } from '#common/partition-point.ts'

/** Neighbouring rows or columns of the same size */
interface Run {
  /** the number of the first one */
  readonly line: number
  /** EMU from the sheet's corner */
  readonly start: number
  /** EMU that each of them is high or wide */
  readonly size: number
}

/** The rows or columns of a sheet in the sizes that its file names. They may be shown larger, as fonts differ. */
export class SheetLines {
  readonly #runs: Run[] = []
  #count = 0
  #end = 0

  /** Adds `count` lines behind the others, each of them `size` EMU high or wide. */
  add(count: number, size: number): void {
    if (count > 0 && size > 0) this.#runs.push({ line: this.#count, start: this.#end, size })
    this.#count += count
    this.#end += count * size
  }

  /** The line that begins before this place, and EMU from there. */
  find(place: number): readonly [line: number, offset: number] {
    const next = partitionPoint(this.#runs, ({ start }) => start <= place)
    const run = this.#runs[Math.max(0, next - 1)]
    if (!run) return [0, place]
    const lines = Math.max(0, Math.floor((place - run.start) / run.size))
    return [run.line + lines, place - run.start - lines * run.size]
  }
}
