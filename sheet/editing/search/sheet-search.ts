import { partitionPoint } from '#common/partition-point.ts'
import { runInSlices } from '#common/waiting/run-in-slices.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { FoundInWorkbook, SearchCommands } from '../../model/plugin/editing-plugins.ts'
import { getLineHook } from '../../model/plugin/line-hooks.ts'
import { SheetPlugin } from '../../model/plugin/sheet-plugin.ts'
import { FLUSH_TYPE } from '../../model/workbook/flush-type.ts'
import { axes, type Coord } from '../../range/coord.ts'
import type { CellEntry } from '../commands/command-record.ts'
import { compareCells, findCells } from './find-cells.ts'
import { moveAmongSheets } from './move-among-sheets.ts'
import { replaceInCell } from './replace-in-cell.ts'
import { createPattern, type ReplaceQuery, type SearchQuery } from './search-query.ts'

/** Finds cells by what they show, and follows the sheet's changes while the search goes on. */
export class SheetSearch extends SheetPlugin implements SearchCommands {
  #isSearching = false
  #query: SearchQuery = { text: '' }
  /** Row by row */
  #results: readonly Coord[] = []
  /** The cell to which the search moved last. A change may have taken it out of the results. */
  #reached: Coord | undefined
  /** Place in `#results` of that cell, or of the last one before it; -1 where the next one is the first */
  #current = -1
  /** Set while cells that have changed wait to be searched again: many changes at once take one search. */
  #renewal: ReturnType<typeof setTimeout> | undefined
  /** Stands for the search that began last. Earlier ones that still go on see by it that they are to end. */
  #run: object | undefined

  constructor(sheet: Sheet) {
    super(sheet, 'orliSearch')
  }

  override enablePlugin(): void {
    const renew = () => this.#renewSoon()
    for (const hook of ['afterChangeResolve', 'afterSort'] as const) this.addHook(hook, renew)
    for (const axis of axes) {
      for (const change of ['afterCreate', 'afterRemove', 'afterMove'] as const) {
        this.addHook(getLineHook(change, axis), renew)
      }
    }
  }

  override destroy(): void {
    clearTimeout(this.#renewal)
    this.#run = undefined
    super.destroy()
  }

  isSearching(): boolean {
    return this.#isSearching
  }

  /** At the end nothing stays marked. */
  setSearching(isSearching: boolean): void {
    this.#isSearching = isSearching
    if (isSearching) return
    this.#run = undefined
    this.#query = { text: '' }
    this.#reached = undefined
    this.#setResults([])
  }

  async search(query: SearchQuery): Promise<void> {
    this.#isSearching = true
    this.#query = query
    this.#results = []
    this.#reached = undefined
    this.#current = -1
    await this.#findAll()
  }

  getSearchingResult(): readonly Coord[] {
    return this.#results
  }

  getSearchCount(): { readonly total: number; readonly index: number } {
    return { total: this.#results.length, index: this.#current }
  }

  /** Moves the search to the first result, as `getLastResult` does to the last one. */
  getFirstResult(): Coord | undefined {
    return this.#moveTo(0)
  }

  getLastResult(): Coord | undefined {
    return this.#moveTo(this.#results.length - 1)
  }

  moveSearchResult(direction: 'prev' | 'next'): Coord | undefined {
    if (direction === 'next') return this.#moveTo(this.#current + 1)
    if (!this.#reached) return this.getLastResult()
    return this.#moveTo(this.#findReached() ? this.#current - 1 : this.#current)
  }

  moveAmong(ids: readonly string[], direction: 'prev' | 'next', startId: string): FoundInWorkbook {
    return moveAmongSheets(this.sheet.getWorkbook(), ids, direction, startId)
  }

  /** What the cell to which the search moved last becomes with the replacement. Nothing is changed here. */
  getReplaceChanges(query: ReplaceQuery): readonly CellEntry[] {
    const cell = this.#findReached()
    const pattern = createPattern(query)
    const change = cell && pattern && replaceInCell(this.sheet, cell, pattern, query.replacement)
    return change ? [change] : []
  }

  /** As `getReplaceChanges`, for all cells that the search finds. */
  async getReplaceAllChanges(query: ReplaceQuery): Promise<readonly CellEntry[]> {
    return (await runInSlices(this.#replaceAll(query))) ?? []
  }

  *#replaceAll(query: ReplaceQuery): Generator<undefined, readonly CellEntry[]> {
    const pattern = createPattern(query)
    const changes: CellEntry[] = []
    for (const cell of yield* findCells(this.sheet, pattern)) {
      const change = replaceInCell(this.sheet, cell, pattern!, query.replacement)
      if (change) changes.push(change)
      yield undefined
    }
    return changes
  }

  #moveTo(index: number): Coord | undefined {
    const result = this.#results[index]
    if (result) {
      this.#current = index
      this.#reached = result
    }
    return result
  }

  /** The cell to which the search moved last, if it is still a result */
  #findReached(): Coord | undefined {
    const cell = this.#results[this.#current]
    return cell && this.#reached && compareCells(cell, this.#reached) === 0 ? cell : undefined
  }

  #renewSoon(): void {
    if (!this.#isSearching || this.#query.text === '') return
    this.#renewal ??= setTimeout(() => {
      this.#renewal = undefined
      void this.#findAll()
    })
  }

  async #findAll(): Promise<void> {
    const run = {}
    this.#run = run
    const results = await runInSlices(
      findCells(this.sheet, createPattern(this.#query)),
      () => this.#run === run,
    )
    if (results && this.#run === run) this.#setResults(results)
  }

  #setResults(results: readonly Coord[]): void {
    const reached = this.#reached
    this.#results = results
    this.#current = reached
      ? partitionPoint(results, cell => compareCells(cell, reached) <= 0) - 1
      : -1
    this.sheet.getWorkbook().notifyDataChange(FLUSH_TYPE.SEARCH)
  }
}
