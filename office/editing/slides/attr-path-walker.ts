import { isList } from '#common/is-list.ts'
import { own } from '#common/own.ts'
import type { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import { isRecord } from '#office/model/values/records.ts'

/** An index for each list that the names lead through. */
export type IndexPath = readonly (number | string)[]

/** Follows names through nested attributes to one that is a list. */
export class AttrPathWalker {
  /** of the list's entries; nothing when the names lead elsewhere */
  readonly entrySpec: AttrSpec | undefined
  /** the list, if it is there */
  readonly list: readonly unknown[] | undefined
  /** how many names were followed, that of a failure included */
  readonly length: number
  readonly #keys: (number | string)[] = []

  constructor(
    specs: AttrMap,
    attrs: AttrValues,
    namePath: readonly string[],
    indexPath: IndexPath = [],
  ) {
    let members = specs
    let value: unknown = attrs
    let spec: AttrSpec | undefined
    let length = 0
    let used = 0
    for (const name of namePath) {
      length++
      spec = own(members, name)
      if (!spec) break
      value = this.#enter(value, name)
      if (length === namePath.length) break
      while (spec?.array) {
        const index: number | string | undefined = indexPath[used++]
        spec = index === undefined ? undefined : spec.array
        if (index !== undefined) value = this.#enter(value, index)
      }
      if (!spec?.deep) break
      members = spec.deep
    }
    this.length = length
    this.entrySpec = spec?.array
    this.list = isList(value) ? value : undefined
  }

  #enter(value: unknown, key: number | string): unknown {
    this.#keys.push(key)
    return isRecord(value) || isList(value) ? Reflect.get(value, key) : undefined
  }

  get success(): boolean {
    return this.entrySpec !== undefined
  }

  /** The changes of attributes that put the value in the place of the list. */
  build(value: unknown): AttrValues {
    return this.#keys.reduceRight<unknown>((inner, key) => ({ [key]: inner }), value) as AttrValues
  }
}
