/*
 * Keeps one inner map for each value type, so the number 1 and the datetime 1 stay apart. Reading
 * and writing both go through `toKey`, which is what makes "Abc" and "ABC" meet in one entry.
 */
import type { PivotValue } from '../pivot-json.ts'

/** Maps values to anything. Texts that differ only in case are one value. */
export class ValueItemMap<Content> {
  readonly #byType = new Map<PivotValue['type'], Map<PivotValue['value'], Content>>()

  constructor(entries: Iterable<readonly [item: PivotValue, content: Content]> = []) {
    for (const [item, content] of entries) this.set(item, content)
  }

  get(item: PivotValue): Content | undefined {
    return this.#byType.get(item.type)?.get(toKey(item))
  }

  /**
   * A later content replaces the earlier one, also when the text differs only in case.
   */
  set(item: PivotValue, content: Content): this {
    const contents = this.#byType.get(item.type) ?? new Map<PivotValue['value'], Content>()
    this.#byType.set(item.type, contents.set(toKey(item), content))
    return this
  }

  has(item: PivotValue): boolean {
    return this.#byType.get(item.type)?.has(toKey(item)) ?? false
  }
}

function toKey({ type, value }: PivotValue): PivotValue['value'] {
  return type === 'string' ? String(value).toLowerCase() : value
}
