import { own } from '#common/own.ts'
import { randomId } from '../util/random-id.ts'
import { isRecord } from '../util/records.ts'
import { AttrSpecBase } from './attr-spec-base.ts'
import { type AttrMap, type AttrValues, mapElements } from './attr-values.ts'
import { type AttrNormalizer, presetNormalizers } from './preset-normalizers.ts'

export type { AttrMap, AttrValues } from './attr-values.ts'
export type { AttrNormalizer } from './preset-normalizers.ts'

export interface AttrSpecOptions {
  /** the value when none is given; a function is called each time */
  readonly default?: unknown
  /** what readers of an attribute that isn't set see */
  readonly empty_value?: unknown
  /** the attribute may be absent, and then stays so */
  readonly optional?: boolean
  /** the value is a record, its members told by their own specs */
  readonly deep?: AttrMap
  /** the value is a list of elements of this spec */
  readonly array?: AttrSpec
  /** a function, the allowed values, or the name of a preset */
  readonly normalizer?: AttrNormalizer | readonly unknown[] | string | null
  /** clearing a node's attributes unsets this one */
  readonly clearable?: boolean
  /** a change of this attribute alone draws nothing anew */
  readonly hidden?: boolean
  /** 1: copies carry the value; 0: they drop or transform it; −1: they keep it aside */
  readonly copyable?: number | boolean
  readonly copyTransformer?: (value: unknown) => unknown
  /** a split unsets the attribute on the part before the split point */
  readonly backward?: boolean
  /** steps may set the attribute; true when absent */
  readonly settable?: boolean
}

export interface ArrayNormalizerOptions {
  /** null elements stay */
  readonly allowNull?: boolean
  /** an empty list gives nothing */
  readonly pruneEmpty?: boolean
}

/** JSON of a mark as attributes hold it: at least the type's name. */
export type MarkJsonRecord = { readonly _: unknown } & AttrValues

export class AttrSpec extends AttrSpecBase {
  /** A required attribute of any value. */
  static readonly empty = new AttrSpec()
  static readonly optional = new AttrSpec({ optional: true })
  /** A random name; copies get their own and keep the old one aside. */
  static readonly id = new AttrSpec({ default: () => randomId(), copyable: -1 })

  readonly options: AttrSpecOptions
  readonly default: unknown
  readonly empty_value: unknown
  readonly optional: boolean
  readonly deep: AttrMap | undefined
  readonly array: AttrSpec | undefined
  readonly normalizer: AttrNormalizer | undefined
  readonly clearable: boolean
  readonly hidden: boolean
  readonly copyable: -1 | 0 | 1
  readonly copyTransformer: ((value: unknown) => unknown) | undefined
  readonly backward: boolean
  readonly settable: boolean

  constructor(options: AttrSpecOptions = {}) {
    super()
    this.options = options
    this.default = options.default
    this.optional = options.optional ?? false
    this.deep = options.deep
    this.array = options.array
    this.normalizer = this.ensureNormalizer(options.normalizer)
    this.clearable = options.clearable ?? false
    this.hidden = options.hidden ?? false
    this.copyable = toCopyable(options.copyable)
    this.copyTransformer = options.copyTransformer
    this.backward = options.backward ?? false
    this.settable = options.settable !== false
    this.empty_value =
      this.optional && this.deep && !('empty_value' in options)
        ? AttrSpec.computeAttrsEmptyValue(this.deep)
        : options.empty_value
    this.checkValidity()
  }

  getEmptyValue(): unknown {
    return this.empty_value
  }

  /** What a missing attribute means, which isn't `default`. */
  getDefaultValue(): unknown {
    return this.getEmptyValue()
  }

  hasValue(): boolean {
    return this.default != null
  }

  getValue(): unknown {
    if (!this.hasValue()) throw new Error('No value in attribute.')
    return typeof this.default === 'function' ? this.default() : this.default
  }

  normalizeValue(value: unknown, useEmptyValue = false): unknown {
    const normalized = value != null && this.normalizer ? this.normalizer(value) : value
    return normalized ?? (useEmptyValue ? this.getEmptyValue() : undefined)
  }

  copy(overrides?: AttrSpecOptions): this {
    const Spec = this.constructor as new (options: AttrSpecOptions) => this
    return new Spec({ ...this.options, ...overrides })
  }

  ensureNormalizer(normalizer: AttrSpecOptions['normalizer']): AttrNormalizer | undefined {
    if (typeof normalizer === 'function') return normalizer
    if (typeof normalizer === 'string') return AttrSpec.getPresetNormalizer(normalizer)
    if (!normalizer) return undefined
    return value => (normalizer.includes(value) ? value : undefined)
  }

  static create(options?: AttrSpecOptions): AttrSpec {
    return options ? new AttrSpec(options) : AttrSpec.empty
  }

  static createOptional(options?: AttrSpecOptions): AttrSpec {
    return options ? new AttrSpec({ ...options, optional: true }) : AttrSpec.optional
  }

  static isSettableAttr(spec: AttrSpec): boolean {
    if (!spec.settable) return false
    if (spec.deep) return AttrSpec.isSettableAttrs(spec.deep)
    return !spec.array || AttrSpec.isSettableAttr(spec.array)
  }

  static isSettableAttrs(map: AttrMap): boolean {
    return Object.values(map).every(AttrSpec.isSettableAttr)
  }

  static settableAttrValue(spec: AttrSpec, value: unknown): unknown {
    if (!spec.deep || value == null) return value ?? null
    return AttrSpec.settableAttrValues(spec.deep, value) ?? null
  }

  /** The settable attributes among the values; a null there clears the attribute. */
  static settableAttrValues(map: AttrMap, values: unknown): AttrValues | undefined {
    if (!isRecord(values)) return undefined
    const settable: Record<string, unknown> = {}
    for (const [name, value] of Object.entries(values)) {
      const spec = own(map, name)
      if (spec?.settable) settable[name] = AttrSpec.settableAttrValue(spec, value)
    }
    return settable
  }

  static completeAttrValue(spec: AttrSpec, value: unknown): unknown {
    return spec.deep && isRecord(value)
      ? AttrSpec.completeAttrValues(spec.deep, value)
      : (value ?? null)
  }

  /** Every attribute of the map, null where none is given. */
  static completeAttrValues(map: AttrMap, values?: AttrValues | null): AttrValues {
    const complete: Record<string, unknown> = {}
    for (const [name, spec] of Object.entries(map)) {
      complete[name] = AttrSpec.completeAttrValue(spec, own(values ?? {}, name))
    }
    return complete
  }

  /** The value to store: the given one if it is acceptable, else the default. */
  static computeAttr(spec: AttrSpec, value?: unknown): unknown {
    if (value == null && spec.optional) return undefined
    if (spec.deep) return AttrSpec.computeAttrs(spec.deep, value)
    const element = spec.array
    if (element) {
      return Array.isArray(value)
        ? mapElements(value, item => AttrSpec.computeAttr(element, item))
        : []
    }
    const normalized = spec.normalizeValue(value ?? spec.getValue())
    if (normalized != null) return normalized
    if (value != null) return AttrSpec.computeAttr(spec)
    throw new Error(
      'Infinity recursion detected. The preset attribute value must always pass the normalizer.',
    )
  }

  /** The values to store, in the map's order and without what the map doesn't know. */
  static computeAttrs(map: AttrMap, values?: unknown): AttrValues {
    const given = isRecord(values) ? values : {}
    const computed: Record<string, unknown> = {}
    for (const { name, spec } of specList(map)) {
      // Most attributes are absent: a plain read finds that out faster than `own`.
      if (spec.optional && given[name] == null) continue
      const value = AttrSpec.computeAttr(spec, own(given, name))
      if (value != null) computed[name] = value
    }
    return computed
  }

  static clearBackwardAttrValues(map: AttrMap, values?: AttrValues): AttrValues | undefined {
    let cleared: Record<string, unknown> | undefined
    for (const [name, spec] of Object.entries(map)) {
      if (!spec.backward) continue
      cleared ??= { ...values }
      cleared[name] = null
    }
    return cleared ?? values
  }

  static normalizeAttrValue(spec: AttrSpec, value: unknown): unknown {
    if (value == null) return undefined
    if (spec.deep) return AttrSpec.normalizeAttrValues(spec.deep, value)
    const element = spec.array
    if (!element) return spec.normalizeValue(value)
    return Array.isArray(value)
      ? mapElements(value, item => AttrSpec.normalizeAttrValue(element, item))
      : undefined
  }

  /** Leaves out what isn't acceptable and keeps members that the map doesn't know. */
  static normalizeAttrValues(map: AttrMap, values: unknown): AttrValues | undefined {
    if (!isRecord(values)) return undefined
    let changed = Object.keys(map).some(name => own(values, name) == null)
    const entries: [string, unknown][] = []
    for (const [name, before] of Object.entries(values)) {
      const spec = own(map, name)
      const value = spec ? AttrSpec.normalizeAttrValue(spec, before) : before
      if (value !== before) changed = true
      if (!spec || value != null) entries.push([name, value])
    }
    return changed ? Object.fromEntries(entries) : values
  }

  /**
   * A map made from another: null removes an attribute, a spec replaces it, options change the spec
   * that is there.
   */
  static mergeTypeAttrs(
    base: AttrMap,
    ...overrides: readonly (
      | Readonly<Record<string, AttrSpec | AttrSpecOptions | null | undefined>>
      | null
      | undefined
    )[]
  ): AttrMap {
    const map: Record<string, AttrSpec> = { ...base }
    for (const [name, change] of overrides.flatMap(record => Object.entries(record ?? {}))) {
      if (change == null) {
        delete map[name]
        continue
      }
      const spec = change instanceof AttrSpec ? change : own(map, name)?.copy(change)
      if (!spec) throw new RangeError(`Base attribute \`${name}\` is missing.`)
      map[name] = spec
    }
    return map
  }

  static getPresetNormalizer(name: string): AttrNormalizer | undefined {
    return presetNormalizers.get(name)
  }

  static createArrayNormalizer(
    element: AttrSpec | AttrNormalizer,
    options?: ArrayNormalizerOptions,
  ): AttrNormalizer {
    const normalize: AttrNormalizer =
      typeof element === 'function' ? element : value => AttrSpec.normalizeAttrValue(element, value)
    return value => AttrSpec.normalizeArrayValue(value, normalize, options)
  }

  /** Keeps the mark JSON that the predicate accepts or replaces; a list left empty gives nothing. */
  static createMarksNormalizer(predicate: (mark: MarkJsonRecord) => unknown): AttrNormalizer {
    return AttrSpec.createArrayNormalizer(
      mark => {
        if (!isMarkJson(mark)) return undefined
        const result = predicate(mark)
        return result === true ? mark : result || undefined
      },
      { pruneEmpty: true },
    )
  }

  static normalizeArrayValue(
    value: unknown,
    normalize: AttrNormalizer,
    { allowNull = false, pruneEmpty = false }: ArrayNormalizerOptions = {},
  ): readonly unknown[] | undefined {
    if (!Array.isArray(value)) return undefined
    const results = value.map(element => normalize(element ?? null) ?? null)
    const kept = allowNull ? results : results.filter(result => result !== null)
    if (pruneEmpty && kept.length === 0) return undefined
    const same =
      kept.length === value.length && kept.every((result, i) => result === (value[i] ?? null))
    return same ? value : kept
  }
}

function toCopyable(option: number | boolean | undefined): -1 | 0 | 1 {
  if (option === 0 || option === false) return 0
  return typeof option === 'number' && option < 0 ? -1 : 1
}

function isMarkJson(value: unknown): value is MarkJsonRecord {
  return isRecord(value) && Object.hasOwn(value, '_')
}

interface NamedSpec {
  readonly name: string
  readonly spec: AttrSpec
}

const specLists = new WeakMap<AttrMap, readonly NamedSpec[]>()

/** The map as a list, made once: every node that is read walks it, twice as fast as the record. */
function specList(map: AttrMap): readonly NamedSpec[] {
  let list = specLists.get(map)
  if (!list) {
    list = Object.entries(map).map(([name, spec]) => ({ name, spec }))
    specLists.set(map, list)
  }
  return list
}
