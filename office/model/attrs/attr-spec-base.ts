import { own } from '#common/own.ts'
import { trimTrailingNulls } from '../util/lists.ts'
import { isIntegerLike } from '../util/numbers.ts'
import { isRecord } from '../util/records.ts'
import type { AttrSpec } from './attr-spec.ts'
import { type AttrMap, type AttrValues, mapElements } from './attr-values.ts'
import type { AttrNormalizer } from './preset-normalizers.ts'

/**
 * What is told of one attribute, and how records of attributes are checked, changed, changed back and
 * copied by it. These operations never write to what they are given, and give back the very same
 * object when nothing changes.
 */
export abstract class AttrSpecBase {
  abstract readonly default: unknown
  abstract readonly empty_value: unknown
  abstract readonly optional: boolean
  abstract readonly deep: AttrMap | undefined
  abstract readonly array: AttrSpec | undefined
  abstract readonly normalizer: AttrNormalizer | undefined
  abstract readonly clearable: boolean
  abstract readonly settable: boolean

  abstract hasValue(): boolean
  abstract getValue(): unknown

  isRequired(value?: unknown): boolean {
    return AttrSpecBase.isAttrRequired(this, value)
  }

  protected checkValidity(): void {
    if (this.hasValue()) {
      for (const option of ['optional', 'deep', 'array'] as const) {
        if (this[option]) refuse(`with both default value and \`${option}\``)
      }
    }
    if (this.deep) {
      if (this.array) refuse('with both `deep` and `array`')
      if (this.normalizer) refuse('with both `deep` and `normalizer`')
      if (this.optional && AttrSpecBase.isAttrsRequired(this.deep)) {
        refuse('with both `deep` and `optional` while there is required attribute inside `deep`')
      }
    }
    if (this.normalizer) {
      if (this.array) refuse('with both `array` and `normalizer`')
      this.#checkNormalizer(this.normalizer)
    }
    if (this.clearable && !this.settable) refuse('with clearable but non-settable')
  }

  #checkNormalizer(normalizer: AttrNormalizer): void {
    if (this.hasValue()) {
      const value = this.getValue()
      const normalized = normalizer(value)
      // biome-ignore lint/suspicious/noDoubleEquals: a numeric text may stand for its number
      if (value != normalized) {
        throw new Error(
          `Given default value can not pass given normalizer. ${JSON.stringify(value)} => ${JSON.stringify(normalized)}`,
        )
      }
    }
    if (this.empty_value != null) {
      const normalized = normalizer(this.empty_value)
      if (normalized != null && normalized !== this.empty_value) {
        throw new Error(
          `Given empty value can not pass given normalizer. ${JSON.stringify(this.empty_value)} => ${JSON.stringify(normalized)}`,
        )
      }
    }
  }

  /** Nothing as soon as one attribute has no default that all values may share. */
  static defaultAttrs(map: AttrMap): AttrValues | undefined {
    const values: Record<string, unknown> = {}
    for (const [name, spec] of Object.entries(map)) {
      if (spec.optional) continue
      const value = sharedDefault(spec)
      if (value == null) return undefined
      values[name] = value
    }
    return values
  }

  static emptyAttrs(map: AttrMap): AttrValues {
    const values: Record<string, unknown> = {}
    for (const [name, spec] of Object.entries(map)) {
      const value = spec.getEmptyValue()
      if (value != null) values[name] = value
    }
    return values
  }

  /** The empty value of a record: its members' empty or else default values, if there are any. */
  static computeAttrsEmptyValue(map: AttrMap): AttrValues | undefined {
    const values: Record<string, unknown> = {}
    for (const [name, spec] of Object.entries(map)) {
      const value = spec.getEmptyValue() ?? (spec.hasValue() ? spec.getValue() : undefined)
      if (value != null) values[name] = value
    }
    return Object.keys(values).length > 0 ? values : undefined
  }

  static isAttrRequired(spec: AttrSpecBase, value?: unknown): boolean {
    if (spec.optional || spec.hasValue()) return false
    if (spec.deep) return AttrSpecBase.isAttrsRequired(spec.deep, value)
    return value == null
  }

  static isAttrsRequired(map: AttrMap, values?: unknown): boolean {
    const given = isRecord(values) ? values : {}
    return Object.entries(map).some(([name, spec]) =>
      AttrSpecBase.isAttrRequired(spec, own(given, name)),
    )
  }

  /** Whether a step may set the attribute to this value. Loose: list elements may come by index. */
  static checkAttr(spec: AttrSpec | undefined, value: unknown, loose = false): boolean {
    if (!spec?.settable) return false
    if (value == null) return !AttrSpecBase.isAttrRequired(spec, value)
    if (spec.deep) return isRecord(value) && AttrSpecBase.checkAttrs(spec.deep, value)
    const element = spec.array
    if (!element) return true
    if (Array.isArray(value)) return value.every(item => AttrSpecBase.checkAttr(element, item))
    return (
      loose &&
      isRecord(value) &&
      Object.entries(value).every(
        ([key, item]) => isIntegerLike(key) && AttrSpecBase.checkAttr(element, item, true),
      )
    )
  }

  static checkAttrs(map: AttrMap, values?: AttrValues | null, loose = false): boolean {
    return Object.entries(values ?? {}).every(([name, value]) =>
      AttrSpecBase.checkAttr(own(map, name), value, loose),
    )
  }

  /** The value after a change: an absent change keeps the old one, null removes it. */
  static copyAttr(
    spec: AttrSpec | undefined,
    old: unknown,
    change: unknown,
    loose = false,
  ): unknown {
    if (!spec || change === undefined) return old ?? null
    if (change === null) return null
    if (spec.deep) {
      return AttrSpecBase.copyAttrs(spec.deep, asValues(old), asValues(change), loose)
    }
    if (!spec.array || Array.isArray(change)) return change
    return loose && isRecord(change) ? patchList(spec.array, old, change) : (old ?? null)
  }

  static copyAttrs(
    map: AttrMap,
    old?: AttrValues | null,
    changes?: AttrValues | null,
    loose = false,
  ): AttrValues {
    if (!old) return changes ? AttrSpecBase.copyAttrs(map, {}, changes, loose) : {}
    if (!changes) return old

    const values: Record<string, unknown> = {}
    let changed = false
    for (const name of Object.keys({ ...old, ...changes })) {
      const before = own(old, name)
      const value = Object.hasOwn(changes, name)
        ? (AttrSpecBase.copyAttr(own(map, name), before, changes[name], loose) ?? undefined)
        : before
      if (value !== before) changed = true
      if (value !== undefined) values[name] = value
    }
    return changed ? values : old
  }

  /** The change that undoes `change`. */
  static invertAttr(
    spec: AttrSpec | undefined,
    old: unknown,
    change: unknown,
    loose = false,
  ): unknown {
    if (!spec || change === undefined) return undefined
    if (old == null) return null
    if (change === null) return old
    if (spec.deep) {
      return AttrSpecBase.invertAttrs(spec.deep, asValues(old), asValues(change), loose)
    }
    if (spec.array && loose && isRecord(change)) return invertPatch(spec.array, old, change)
    return old
  }

  static invertAttrs(
    map: AttrMap,
    old?: AttrValues | null,
    changes?: AttrValues | null,
    loose = false,
  ): AttrValues | undefined {
    if (!changes) return undefined
    const inverse: Record<string, unknown> = {}
    for (const [name, change] of Object.entries(changes)) {
      const value = AttrSpecBase.invertAttr(own(map, name), own(old ?? {}, name), change, loose)
      if (value !== undefined) inverse[name] = value
    }
    return inverse
  }

  static isAttrCopyable(spec: AttrSpec): boolean {
    if (spec.copyable !== 1) return false
    if (spec.deep) return AttrSpecBase.isAttrsCopyable(spec.deep)
    return !spec.array || AttrSpecBase.isAttrCopyable(spec.array)
  }

  static isAttrsCopyable(map: AttrMap): boolean {
    return Object.values(map).every(AttrSpecBase.isAttrCopyable)
  }

  /** What a copy of the value carries. */
  static copyableAttr(spec: AttrSpec, value: unknown): unknown {
    if (value == null) return undefined
    if (spec.copyable === 0) return spec.copyTransformer?.(value) ?? null
    if (spec.deep) {
      return isRecord(value) ? AttrSpecBase.copyableAttrs(spec.deep, value) : value
    }
    const element = spec.array
    if (!element || !Array.isArray(value)) return value
    return mapElements(value, item => AttrSpecBase.copyableAttr(element, item))
  }

  /** What copies carry. A value with `copyable` −1 moves aside, under "__" before its name. */
  static copyableAttrs(map: AttrMap, values: AttrValues): AttrValues {
    let copy: Record<string, unknown> | undefined
    for (const [name, spec] of Object.entries(map)) {
      const value = own(values, name)
      if (value == null) continue
      const copied = AttrSpecBase.copyableAttr(spec, value)
      if (copied === value && spec.copyable !== -1) continue

      copy ??= { ...values }
      if (spec.copyable === -1 || copied == null) delete copy[name]
      else copy[name] = copied
      if (spec.copyable === -1) copy[`__${name}`] = copied
    }
    return copy ?? values
  }

  /** Each key's first value that is neither missing nor the empty text, else null. */
  static mergeAttrs(
    keys: readonly string[],
    ...sources: readonly (AttrValues | null | undefined)[]
  ): Record<string, unknown> {
    const merged: Record<string, unknown> = {}
    for (const key of keys) {
      const source = sources.find(values => values && (own(values, key) ?? '') !== '')
      merged[key] = source ? source[key] : null
    }
    return merged
  }
}

function refuse(what: string): never {
  throw new Error(`Can not create attribute ${what}.`)
}

function sharedDefault(spec: AttrSpec): unknown {
  if (spec.deep) return AttrSpecBase.defaultAttrs(spec.deep)
  if (spec.array) return []
  return typeof spec.default === 'function' ? undefined : spec.default
}

function asValues(value: unknown): AttrValues | undefined {
  return isRecord(value) ? value : undefined
}

/** Far above any list in a document; a larger index would only ask for a list of holes. */
const maxListIndex = 0xffff

function* patchedElements(change: AttrValues): Iterable<[index: number, change: unknown]> {
  for (const [key, value] of Object.entries(change)) {
    const index = Number(key)
    if (isIntegerLike(key) && index >= 0 && index <= maxListIndex) yield [index, value]
  }
}

function patchList(element: AttrSpec, old: unknown, change: AttrValues): readonly unknown[] {
  const list: unknown[] = Array.isArray(old) ? [...old] : []
  for (const [index, value] of patchedElements(change)) {
    while (list.length < index) list.push(null)
    list[index] = AttrSpecBase.copyAttr(element, list[index], value, true)
  }
  return trimTrailingNulls(list)
}

function invertPatch(element: AttrSpec, old: unknown, change: AttrValues): AttrValues {
  const list: readonly unknown[] = Array.isArray(old) ? old : []
  const inverse: Record<string, unknown> = {}
  for (const [index, value] of patchedElements(change)) {
    const undone = AttrSpecBase.invertAttr(element, list[index], value, true)
    if (undone !== undefined) inverse[index] = undone
  }
  return inverse
}
