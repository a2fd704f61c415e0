import { type LinkedValue, readLinkedValue } from './linked-value.ts'
import type { ExternalLinksJson } from './links-json.ts'

/** What a workbook that is only read knows of others: the values that it was saved with. */
export class StoredLinks {
  readonly #values: ReadonlyMap<string, ReadonlyMap<string, LinkedValue>>

  constructor(json: ExternalLinksJson | null | undefined) {
    this.#values = new Map(
      json?.entry.map(([linkId, { entry = [] }]) => [
        linkId,
        new Map(entry.map(([range, { value }]) => [range, readLinkedValue(value)])),
      ]),
    )
  }

  /** Undefined for a range that nobody has read. */
  getValue(linkId: string, range: string): LinkedValue | undefined {
    return this.#values.get(linkId)?.get(range)
  }
}
