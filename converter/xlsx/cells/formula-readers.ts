import type { PlacedRef } from '#sheet/syntax/references.ts'

interface Entry<Reader> {
  readonly ref: PlacedRef
  readonly readers: Reader[]
  isTaken: boolean
}

/** Rows are counted in blocks of so many, to look only through ranges near a cell. */
const blockRows = 64

/** Tells who reads the cells of one sheet. Each range is found once: its readers are known from then on. */
export class FormulaReaders<Reader> {
  readonly #byLabel = new Map<string, Entry<Reader>>()
  /** Ranges that lie in one block or in two neighbours, by the number of each block. */
  readonly #byBlock = new Map<number, Entry<Reader>[]>()
  /** Higher ranges, and references without ends of their own: they are looked at for every cell. */
  readonly #others: Entry<Reader>[] = []

  add(ref: PlacedRef, reader: Reader): void {
    const label = ref._toLabel()
    const known = this.#byLabel.get(label)
    if (known) {
      known.readers.push(reader)
      return
    }
    const entry: Entry<Reader> = { ref, readers: [reader], isTaken: false }
    this.#byLabel.set(label, entry)
    for (const list of this.#listsFor(ref)) list.push(entry)
  }

  /** Visits the readers of a cell that weren't visited before. Gives how many ranges were looked at. */
  take(row: number, col: number, visit: (reader: Reader) => void): number {
    const block = this.#byBlock.get(Math.floor(row / blockRows))
    return takeFrom(this.#others, row, col, visit) + (block ? takeFrom(block, row, col, visit) : 0)
  }

  /** Visits every reader, also those that `take` has visited or will visit. */
  visitAll(visit: (reader: Reader) => void): void {
    for (const { readers } of this.#byLabel.values()) readers.forEach(visit)
  }

  #listsFor(ref: PlacedRef): Entry<Reader>[][] {
    const { from, to } = ref
    if (typeof from !== 'object' || typeof to !== 'object') return [this.#others]
    const first = Math.floor(from.row / blockRows)
    const last = Math.floor(to.row / blockRows)
    if (last > first + 1) return [this.#others]
    return [...new Set([first, last])].map(block => {
      const list = this.#byBlock.get(block) ?? []
      this.#byBlock.set(block, list)
      return list
    })
  }
}

/** Ranges that are found, here or through another cell, leave the list. */
function takeFrom<Reader>(
  entries: Entry<Reader>[],
  row: number,
  col: number,
  visit: (reader: Reader) => void,
): number {
  const { length } = entries
  let kept = 0
  for (const entry of entries) {
    if (entry.isTaken) continue
    if (entry.ref.includes(row, col)) {
      entry.isTaken = true
      entry.readers.forEach(visit)
    } else entries[kept++] = entry
  }
  entries.length = kept
  return length
}
