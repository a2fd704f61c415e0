import { isList } from '#common/is-list.ts'
import { own } from '#common/own.ts'
import type { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import { isRecord } from '#office/model/values/records.ts'

/** An index for each list that the names lead through. */
export type IndexPath = readonly (number | string)[]

/**
 * Follows names through nested attributes to one that is a list. Where a name on the way leads to a list as well, the next
 * index says which of its entries to go on in: `['groups', 'effects']` with `[2]` is `attrs.groups[2].effects`.
 */
export class AttrPathWalker {
  /** of the list's entries; nothing when the names lead elsewhere */
  readonly entrySpec: AttrSpec | undefined
  /** the list, if it is there */
  readonly list: readonly unknown[] | undefined
  /** how many names were followed, that of a failure included */
  readonly length: number
  /** the names and indexes that were followed */
  readonly #keys: (number | string)[] = []
  /** what they have led to */
  #value: unknown

  constructor(
    specs: AttrMap,
    attrs: AttrValues,
    namePath: readonly string[],
    indexPath: IndexPath = [],
  ) {
    this.#value = attrs
    const indexes = indexPath.values()
    let members: AttrMap | null | undefined = specs
    let spec: AttrSpec | undefined
    let length = 0
    while (members && length < namePath.length) {
      const name = namePath[length++]!
      spec = own(members, name)
      if (spec) this.#enter(name)
      if (length < namePath.length) members = this.#enterEntry(spec, indexes)?.deep
    }
    this.length = length
    this.entrySpec = members ? spec?.array : undefined
    this.list = isList(this.#value) ? this.#value : undefined
  }

  #enter(key: number | string): void {
    const value = this.#value
    this.#keys.push(key)
    const isInside = (isRecord(value) || isList(value)) && Object.hasOwn(value, key)
    this.#value = isInside ? Reflect.get(value, key) : undefined
  }

  /**
   * From a list, or lists in a list, into an entry; stays where it is when there is no list. Gives what may be there;
   * nothing when an index is missing.
   */
  #enterEntry(
    start: AttrSpec | undefined,
    indexes: Iterator<number | string>,
  ): AttrSpec | undefined {
    let spec = start
    while (spec?.array) {
      const { done, value: index } = indexes.next()
      if (done) return undefined
      this.#enter(index)
      spec = spec.array
    }
    return spec
  }

  get success(): boolean {
    return this.entrySpec !== undefined
  }

  /** The changes of attributes that put the value in the place of the list. */
  build(value: unknown): AttrValues {
    return this.#keys.reduceRight<unknown>((inner, key) => ({ [key]: inner }), value) as AttrValues
  }
}
