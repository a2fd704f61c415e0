import { own } from '#common/own.ts'
import { randomId } from '#common/random-id.ts'
import { signOf } from '../values/numbers.ts'
import { AttrSpecBase } from './attr-spec-base.ts'
import type { AttrMap } from './attr-values.ts'
import { computeAttr, computeAttrs } from './compute-attrs.ts'
import { computeAttrsEmptyValue, isAttrRequired } from './default-attrs.ts'
import {
  createArrayNormalizer,
  createMarksNormalizer,
  normalizeArrayValue,
  normalizeAttrValue,
  normalizeAttrValues,
} from './normalize-attrs.ts'
import { type AttrNormalizer, presetNormalizers } from './preset-normalizers.ts'
import {
  clearBackwardAttrValues,
  completeAttrValue,
  completeAttrValues,
  isSettableAttr,
  isSettableAttrs,
  settableAttrValue,
  settableAttrValues,
} from './settable-attrs.ts'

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
  /** a function, the allowed values, or the name of a preset; an unknown name lets all values pass */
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

/** Per attribute: null removes it, a spec replaces it, options change the spec that is there. */
export type AttrMapChanges = Readonly<Record<string, AttrSpec | AttrSpecOptions | null | undefined>>

/** What a type tells of one of its attributes. */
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
        ? computeAttrsEmptyValue(this.deep)
        : options.empty_value
    this.check()
  }

  getEmptyValue(): unknown {
    return this.empty_value
  }

  /** What a missing attribute means, which isn't `default`. */
  getDefaultValue(): unknown {
    return this.getEmptyValue()
  }

  /** Whether there is a value for nodes that are created without one. */
  hasValue(): boolean {
    return this.default != null
  }

  /** That value, which is `default`, unlike that of `getDefaultValue`. */
  getValue(): unknown {
    if (!this.hasValue()) throw new Error('No value in attribute.')
    return typeof this.default === 'function' ? this.default() : this.default
  }

  isRequired(value?: unknown): boolean {
    return isAttrRequired(this, value)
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
    if (typeof normalizer === 'string') return presetNormalizers.get(normalizer)
    if (!normalizer) return undefined
    return value => (normalizer.includes(value) ? value : undefined)
  }

  static create(options?: AttrSpecOptions): AttrSpec {
    return options ? new AttrSpec(options) : AttrSpec.empty
  }

  static createOptional(options?: AttrSpecOptions): AttrSpec {
    return options ? new AttrSpec({ ...options, optional: true }) : AttrSpec.optional
  }

  static getPresetNormalizer(name: string): AttrNormalizer | undefined {
    return presetNormalizers.get(name)
  }

  /** The attributes of a type that is derived from another. */
  static mergeTypeAttrs(
    base: AttrMap,
    ...overrides: readonly (AttrMapChanges | null | undefined)[]
  ): AttrMap {
    const map: Record<string, AttrSpec> = { ...base }
    for (const [name, change] of overrides.flatMap(changes => Object.entries(changes ?? {}))) {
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

  // More operations on records, as in `AttrSpecBase`.

  static readonly computeAttr = computeAttr
  static readonly computeAttrs = computeAttrs
  static readonly isSettableAttr = isSettableAttr
  static readonly isSettableAttrs = isSettableAttrs
  static readonly settableAttrValue = settableAttrValue
  static readonly settableAttrValues = settableAttrValues
  static readonly completeAttrValue = completeAttrValue
  static readonly completeAttrValues = completeAttrValues
  static readonly clearBackwardAttrValues = clearBackwardAttrValues
  static readonly normalizeAttrValue = normalizeAttrValue
  static readonly normalizeAttrValues = normalizeAttrValues
  static readonly normalizeArrayValue = normalizeArrayValue
  static readonly createArrayNormalizer = createArrayNormalizer
  static readonly createMarksNormalizer = createMarksNormalizer
}

function toCopyable(option: number | boolean | undefined): -1 | 0 | 1 {
  if (option === 0 || option === false) return 0
  return signOf(option)
}
