import { getCellNumber } from '../../model/cells/cell-number.ts'
import { sheetLimits } from '../../model/cells/sheet-limits.ts'
import type { CellRangeRef, ColRangeRef, PlacedRef, RowRangeRef } from '../../syntax/references.ts'
import { getColBlock, getRowBlock } from './block-index.ts'
import { FormulaRange } from './formula-range.ts'
import { SpanList } from './span-list.ts'

/** Something that is kept for an area. */
export interface AreaEntry<Ref extends PlacedRef> {
  getRange(): Ref
}

/**
 * Finds what is kept for the areas of a sheet that include a cell. Entries are never dropped. The methods speak of formula
 * ranges, as most entries are such; others are the areas of defined names.
 */
export abstract class AreaContainer<Ref extends PlacedRef, Entry extends AreaEntry<Ref>> {
  readonly #create: (ref: Ref) => Entry
  protected readonly entries = new Map<string | number, Entry>()

  constructor(create: (ref: Ref) => Entry) {
    this.#create = create
  }

  get isEmpty(): boolean {
    return this.entries.size === 0
  }

  getFormulaRange(ref: Ref): Entry | undefined {
    return this.entries.get(this.getKey(ref))
  }

  getOrCreateFormulaRange(ref: Ref): Entry {
    const found = this.getFormulaRange(ref)
    if (found) return found
    const entry = this.#create(ref)
    this.addFormulaRange(entry)
    return entry
  }

  /** Does nothing where the area has an entry already. */
  addFormulaRange(entry: Entry): void {
    const ref = entry.getRange()
    const key = this.getKey(ref)
    if (this.entries.has(key)) return
    this.entries.set(key, entry)
    this.file(ref, entry)
  }

  getAllFormulaRanges(): Entry[] {
    return [...this.entries.values()]
  }

  matchFormulaRanges(row: number, col: number): Entry[] {
    const found: Entry[] = []
    this.forEachAt(row, col, entry => found.push(entry))
    return found
  }

  /** What reads anything in these rows. */
  getRefItemsToRow(first: number, last: number): Entry[] {
    return this.getAllFormulaRanges().filter(entry => entry.getRange().isBetweenRow(first, last))
  }

  getRefItemsToColumn(first: number, last: number): Entry[] {
    return this.getAllFormulaRanges().filter(entry => entry.getRange().isBetweenCol(first, last))
  }

  abstract forEachAt(row: number, col: number, visit: (entry: Entry) => void): void

  protected getKey(ref: Ref): string | number {
    return ref.key()
  }

  protected abstract file(ref: Ref, entry: Entry): void
}

/** Entries, grouped by the columns that they cover: mostly these are few, so that few groups are looked at for a cell. */
class ColumnGroups<Entry> {
  readonly #groups = new Map<number, { left: number; right: number; rows: SpanList<Entry> }>()

  add({ from, to }: CellRangeRef, entry: Entry): void {
    // An area may end in a column that no sheet has, as A1:ZZZ9 does. All such columns count as one, right after the last
    // that exists.
    const key = from.col * (sheetLimits.cols + 1) + Math.min(to.col, sheetLimits.cols)
    let group = this.#groups.get(key)
    if (!group) {
      group = { left: from.col, right: to.col, rows: new SpanList() }
      this.#groups.set(key, group)
    }
    group.rows.add(from.row, to.row, entry)
  }

  forEachAt(row: number, col: number, visit: (entry: Entry) => void): void {
    for (const { left, right, rows } of this.#groups.values()) {
      if (left <= col && col <= right) rows.forEachAt(row, visit)
    }
  }
}

/** An area that touches more blocks than this is kept in `#large` instead: a whole sheet would be in 917,504. */
const maxBlocks = 64
const colBlockCount = getColBlock(sheetLimits.cols - 1) + 1

export class CellRangeContainer<
  Entry extends AreaEntry<CellRangeRef> = FormulaRange<CellRangeRef>,
> extends AreaContainer<CellRangeRef, Entry> {
  readonly #blocks = new Map<number, ColumnGroups<Entry>>()
  readonly #large = new ColumnGroups<Entry>()

  override forEachAt(row: number, col: number, visit: (entry: Entry) => void): void {
    // Asked for each of a hundred thousand cells in turn, mostly of a sheet that nobody reads.
    if (this.isEmpty) return
    const own = this.entries.get(getCellNumber(row, col))
    if (own) visit(own)
    const block = getRowBlock(row) * colBlockCount + getColBlock(col)
    this.#blocks.get(block)?.forEachAt(row, col, visit)
    this.#large.forEachAt(row, col, visit)
  }

  /** By far the most areas are one cell, which is found by its number alone. */
  protected override getKey(ref: CellRangeRef): string | number {
    const { row, col } = ref.from
    const isCell = row === ref.to.row && col === ref.to.col && col < sheetLimits.cols
    return isCell ? getCellNumber(row, col) : ref.key()
  }

  protected override file(ref: CellRangeRef, entry: Entry): void {
    if (typeof this.getKey(ref) === 'number') return
    const { from, to } = ref
    const [top, bottom] = [getRowBlock(from.row), getRowBlock(to.row)]
    const [left, right] = [getColBlock(from.col), getColBlock(to.col)]
    if ((bottom - top + 1) * (right - left + 1) > maxBlocks) {
      this.#large.add(ref, entry)
      return
    }
    for (let row = top; row <= bottom; row++) {
      for (let col = left; col <= right; col++) {
        const key = row * colBlockCount + col
        let block = this.#blocks.get(key)
        if (!block) {
          block = new ColumnGroups()
          this.#blocks.set(key, block)
        }
        block.add(ref, entry)
      }
    }
  }
}

/** Whole rows, or whole columns. */
abstract class LineRangeContainer<
  Ref extends RowRangeRef | ColRangeRef,
  Entry extends AreaEntry<Ref>,
> extends AreaContainer<Ref, Entry> {
  readonly #blocks: SpanList<Entry>[] = []

  protected abstract getBlock(line: number): number

  protected forEachOnLine(line: number, visit: (entry: Entry) => void): void {
    if (this.isEmpty) return
    this.#blocks[this.getBlock(line)]?.forEachAt(line, visit)
  }

  protected override file({ from, to }: Ref, entry: Entry): void {
    for (let at = this.getBlock(from); at <= this.getBlock(to); at++) {
      const block = this.#blocks[at] ?? new SpanList()
      this.#blocks[at] = block
      block.add(from, to, entry)
    }
  }
}

export class RowRangeContainer<
  Entry extends AreaEntry<RowRangeRef> = FormulaRange<RowRangeRef>,
> extends LineRangeContainer<RowRangeRef, Entry> {
  override forEachAt(row: number, _col: number, visit: (entry: Entry) => void): void {
    this.forEachOnLine(row, visit)
  }

  protected override getBlock(row: number): number {
    return getRowBlock(row)
  }
}

export class ColRangeContainer<
  Entry extends AreaEntry<ColRangeRef> = FormulaRange<ColRangeRef>,
> extends LineRangeContainer<ColRangeRef, Entry> {
  override forEachAt(_row: number, col: number, visit: (entry: Entry) => void): void {
    this.forEachOnLine(col, visit)
  }

  protected override getBlock(col: number): number {
    return getColBlock(col)
  }
}

export function createFormulaRange<Ref extends PlacedRef>(ref: Ref): FormulaRange<Ref> {
  return new FormulaRange(ref)
}
