import { yieldToEventLoop } from '#common/waiting/event-loop.ts'
import { asComputing } from '../../../formula/computing.ts'
import type { Coord } from '../../../range/coord.ts'
import * as errors from '../../../syntax/error-values.ts'
import type { LinkedValueRecord, LinkJson, LinkState } from '../../workbook/links-json.ts'
import type { FeatureJson, WorkbookSnapshot } from '../../workbook/snapshot.ts'
import type { Workbook } from '../../workbook/workbook.ts'
import { ExternalItem } from './external-item.ts'
import { loadExternalWorkbook } from './load-external-workbook.ts'
import { lostValue, readLinkedValue } from './read-linked-value.ts'

/** Values by the ranges that formulas name; null drops one. */
export interface LinkChanges extends LinkState {
  readonly changes: readonly (readonly [range: string, record: LinkedValueRecord | null])[]
}

/** A linked workbook as the host hands it over. */
export interface LinkedWorkbook {
  readonly title: string
  readonly updateTime: number
  readonly snapshot: WorkbookSnapshot
  readonly commandQueueInfo: {
    readonly identifier: string
    readonly rev: number
    /** Commands that the snapshot doesn't have yet */
    readonly commands?: readonly FeatureJson[] | null
  }
}

export interface LinkInfo {
  readonly linkId?: string
  readonly title: string
  readonly updateTime: number
  /** The cells that read the workbook, by sheet id, each once and in order. */
  readonly ref: Readonly<Record<string, readonly Coord[]>>
}

const awaitedValue: LinkedValueRecord = { value: { error: errors.loading.message } }

/** What is known of a linked workbook: the ranges that formulas read, as they last were. */
export class ExternalWorkbook {
  readonly externalItemMap = new Map<string, ExternalItem>()
  identifier: string
  rev: number
  title: string
  updateTime: number
  readonly #onChanged: () => void

  constructor(json: LinkJson = {}, onChanged = () => {}) {
    this.#onChanged = onChanged
    this.identifier = json.identifier ?? ''
    this.rev = json.rev ?? -1
    this.title = json.title ?? ''
    this.updateTime = json.updateTime ?? 0
    for (const [range, record] of json.entry ?? []) {
      this.externalItemMap.set(range, this.createExternalItem(record))
    }
  }

  createExternalItem(record: LinkedValueRecord, isLoading = false): ExternalItem {
    return new ExternalItem(record, isLoading, this.#onChanged)
  }

  /** Formulas that wait for a value get a reference error. */
  setupWorkbookNotFound(): void {
    for (const item of this.#listItems()) if (item.isLoading()) item.updateValue(lostValue)
  }

  /** What differs from the values that are known. Null when nothing does. */
  async calculateChanges(
    linked: LinkedWorkbook | null | undefined,
    host: Workbook,
  ): Promise<LinkChanges | null> {
    if (!linked) {
      this.setupWorkbookNotFound()
      // No command follows that would have the cells drawn anew.
      host.getCurrentSheet()?.notifySheetChanges(['results'])
      return null
    }
    const { title, updateTime, snapshot, commandQueueInfo } = linked
    const { identifier, rev, commands } = commandQueueInfo
    const state = { identifier, rev, title, updateTime }
    const isCurrent = identifier === this.identifier && rev === this.rev
    if (isCurrent && !this.#listItems().some(item => item.isLoading())) {
      const isSame = title === this.title && updateTime === this.updateTime
      return isSame ? null : { ...state, changes: [] }
    }

    const workbook = await loadExternalWorkbook(snapshot, commands, host)
    try {
      return { ...state, changes: await this.#listNewValues(workbook) }
    } finally {
      // This also stops the formulas that it still computes.
      workbook.destroy()
    }
  }

  async #listNewValues(workbook: Workbook): Promise<LinkChanges['changes']> {
    await asComputing(workbook).getAsyncCalculator().start()
    const changes: [string, LinkedValueRecord][] = []
    for (const [range, item] of [...this.externalItemMap]) {
      const record = this.getWorkbookValue(workbook, range)
      if (!item.isEqual(record)) changes.push([range, record])
      await yieldToEventLoop()
    }
    return changes
  }

  /** The changes that drop what no formula reads any more. Null where there is nothing to drop. */
  calculateEmptyRefChanges(): LinkChanges | null {
    const unread = [...this.externalItemMap].filter(([, item]) => item.getReferenceCount() === 0)
    if (unread.length === 0) return null
    const { identifier, rev, title, updateTime } = this
    const changes = unread.map(([range]) => [range, null] as const)
    return { identifier, rev, title, updateTime, changes }
  }

  getWorkbookValue(workbook: Workbook, range: string): LinkedValueRecord {
    return readLinkedValue(workbook, range)
  }

  updateEntries({ changes, identifier, rev, title, updateTime }: LinkChanges): void {
    for (const [range, record] of changes) {
      const item = this.externalItemMap.get(range)
      if (!record) this.externalItemMap.delete(range)
      else if (item) item.updateValue(record)
      else this.externalItemMap.set(range, this.createExternalItem(record))
    }
    Object.assign(this, { identifier, rev, title, updateTime })
    this.#onChanged()
  }

  hasValue(range: string): boolean {
    return this.externalItemMap.has(range)
  }

  /** A value that isn't known yet is asked for when it is read. */
  getValue(range: string): ExternalItem {
    let item = this.externalItemMap.get(range)
    if (!item) {
      item = this.createExternalItem(awaitedValue, true)
      this.externalItemMap.set(range, item)
    }
    return item
  }

  toJSON(): Required<LinkJson> {
    const { identifier, rev, title, updateTime } = this
    const known = [...this.externalItemMap].filter(([, item]) => !item.isLoading())
    const entry = known.map(([range, item]) => [range, item.toJSON()] as const)
    return { entry, identifier, rev, title, updateTime }
  }

  getExternalCount(): number {
    return this.externalItemMap.size
  }

  getLinkInfo(): LinkInfo {
    const items = this.#listItems()
    const { title, updateTime } = this
    return {
      title,
      updateTime,
      // Listed when someone looks: a new info is made for each formula that starts to read a value.
      get ref() {
        return listReaders(items)
      },
    }
  }

  #listItems(): ExternalItem[] {
    return [...this.externalItemMap.values()]
  }
}

function listReaders(items: readonly ExternalItem[]): Record<string, Coord[]> {
  const readers = new Map<string, Map<string, Coord>>()
  for (const item of items) {
    for (const { sheet, row, col } of item.iterateReference()) {
      const cells = readers.get(sheet.sheetId) ?? new Map<string, Coord>()
      readers.set(sheet.sheetId, cells.set(`${row},${col}`, { row, col }))
    }
  }
  const sortCells = (cells: Iterable<Coord>) =>
    [...cells].sort((a, b) => a.row - b.row || a.col - b.col)
  return Object.fromEntries(Array.from(readers, ([id, cells]) => [id, sortCells(cells.values())]))
}
