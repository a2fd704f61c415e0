import type {
  PivotValue,
  SharedItemFlags,
  SharedItemsJson,
  SharedReference,
} from '../pivot-json.ts'
import { PivotFieldType } from '../values/pivot-kinds.ts'
import { ValueItemMap } from '../values/value-item-map.ts'

type Flags = { -readonly [Name in keyof SharedItemFlags]: SharedItemFlags[Name] }

/** letters from which on a text is long, as the flag `longText` of files means it */
const longTextLength = 256

/** The distinct values of a column, in the order in which they first came. Only grows. */
export class SharedItems {
  readonly #items: PivotValue[]
  readonly #places = new ValueItemMap<number>()
  readonly #types = new Set<PivotValue['type']>()
  readonly #flags: Flags

  constructor({ items = [], ...flags }: SharedItemsJson = {}) {
    this.#items = items.map(({ type, value }) => ({ type, value }))
    this.#flags = { ...flags }
    // Not everybody who writes values says what they have in common.
    if (Object.keys(flags).length === 0) for (const item of items) this.#noteFlags(item)
    for (const { type } of items) this.#types.add(type)
    // Of items that differ only in case, the first is found.
    for (const [place, item] of items.entries()) {
      if (!this.#places.has(item)) this.#places.set(item, place)
    }
  }

  get items(): readonly PivotValue[] {
    return this.#items
  }

  get types(): ReadonlySet<PivotValue['type']> {
    return this.#types
  }

  get flags(): SharedItemFlags {
    return this.#flags
  }

  get fieldType(): PivotFieldType {
    return fieldTypeOfFlags(this.#flags)
  }

  /** −1 for a value that the column doesn't have */
  indexOf(item: PivotValue): number {
    return this.#places.get(item) ?? -1
  }

  /** The place of the value, which is added when it is new. */
  add(item: PivotValue): SharedReference {
    let value = this.indexOf(item)
    if (value < 0) {
      value = this.#items.push({ type: item.type, value: item.value }) - 1
      this.#places.set(item, value)
      this.#noteFlags(item)
    }
    return { type: 'shared', value }
  }

  toJSON(): SharedItemsJson {
    return { items: this.#items, ...this.#flags }
  }

  /** One date makes all numbers of the column count as dates, and then none as whole or plain ones. */
  #noteFlags({ type, value }: PivotValue): void {
    const flags = this.#flags
    const isNumber = type === 'number'
    const isDate = type === 'datetime'
    const isMissing = type === 'missing'
    const isText = !isNumber && !isDate && !isMissing

    let isInteger = flags.containsInteger ?? false
    if (isNumber) {
      isInteger = (isInteger || !this.#types.has('number')) && Number.isInteger(value)
    }
    flags.containsInteger = isInteger && !isDate && !flags.containsDate
    if (isDate) flags.containsDate = true
    if (isNumber || flags.containsNumber) flags.containsNumber = !flags.containsDate
    if (!isDate && !isMissing) flags.containsNonDate = true
    if (isMissing) flags.containsBlank = true
    if (isText) flags.containsString = true
    if (!isNumber && !isDate) flags.containsSemiMixedTypes = true
    if (type === 'string' && String(value).length >= longTextLength) flags.longText = true
    this.#types.add(type)
    if (countKinds([...this.#types]) > 1) flags.containsMixedTypes = true

    if (!isNumber && !isDate) return
    const amount = Number(value)
    if (flags.containsDate) {
      flags.minDate = Math.min(flags.minDate ?? amount, amount)
      flags.maxDate = Math.max(flags.maxDate ?? amount, amount)
    } else {
      flags.minValue = Math.min(flags.minValue ?? amount, amount)
      flags.maxValue = Math.max(flags.maxValue ?? amount, amount)
    }
  }
}

/** What a column is, all of it. An empty one is taken for texts. */
export function fieldTypeOfFlags({
  containsString,
  containsMixedTypes,
  containsNumber,
  containsDate,
}: SharedItemFlags): PivotFieldType {
  if (!containsString && !containsMixedTypes) {
    if (containsNumber) return PivotFieldType.number
    if (containsDate) return PivotFieldType.datetime
  }
  return PivotFieldType.text
}

/** Booleans and errors count as texts, and what is missing not at all. */
function countKinds(types: readonly PivotValue['type'][]): number {
  const kinds = types.flatMap(type => {
    if (type === 'missing') return []
    return type === 'number' || type === 'datetime' ? type : 'string'
  })
  return new Set(kinds).size
}
