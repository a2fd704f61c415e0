import { AttrSpec } from '../attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '../attrs/attr-values.ts'
import { hasSelfPropertyName } from '../mixins/self-property-name.ts'
import type { KindName } from './kinds.ts'
import type { Schema } from './schema.ts'

const noAttrs: AttrMap = Object.freeze(Object.create(null))

/** What `is` can be asked of: types, and the nodes and marks that have one. */
interface WithKinds {
  is(name: KindName): boolean
}

/** A predicate, or the name that its subjects have to answer to. */
export type TypeChecker<T extends WithKinds = TypeBase> = KindName | ((subject: T) => boolean)

/**
 * What node types and mark types share. Flags and `attrs` are getters, here and in every subclass:
 * mixins change them on prototypes, where a class field would hide them.
 */
export abstract class TypeBase {
  readonly name: string
  readonly schema: Schema
  /** what `is` said: layout asks thousands of times a page */
  readonly #answers = new Map<string, boolean>()
  /** null when there are none, undefined before they were asked for */
  #presetAttrValues: AttrValues | null | undefined

  constructor(name: string, schema: Schema) {
    this.name = name
    this.schema = schema
    for (const key of this.getFreezeList()) {
      Object.defineProperty(this, key, { value: Reflect.get(this, key), enumerable: true })
    }
  }

  get attrs(): AttrMap {
    return noAttrs
  }

  get classPrefix(): string {
    return 'orli-o-doc-pm-'
  }

  get className(): string {
    return this.classPrefix + this.name.replaceAll('_', '-')
  }

  /** Getters that are read once, when the type is made: every later read gives the same object. */
  getFreezeList(): string[] {
    return []
  }

  /**
   * Answers to the type's own name, to true flags and to the names that its class and the classes above
   * declare, the last two with or without "is".
   */
  is(name: KindName): boolean {
    const known = this.#answers.get(name)
    if (known !== undefined) return known
    const kind = name.replace(/^is(?=[A-Z])/, '')
    const answer =
      name === this.name ||
      Reflect.get(this, `is${kind}`) === true ||
      hasSelfPropertyName(this.constructor, kind)
    this.#answers.set(name, answer)
    return answer
  }

  static is(name: string): boolean {
    return hasSelfPropertyName(this, name)
  }

  /** An absent checker accepts nothing. */
  static ensureFilter<T extends WithKinds>(
    checker: TypeChecker<T> | null | undefined,
  ): (subject: T) => boolean {
    if (typeof checker === 'function') return checker
    return checker ? subject => subject.is(checker) : () => false
  }

  getAttrKeys(): string[] {
    return Object.keys(this.attrs)
  }

  /** What the attributes mean where none is set. */
  getDefaultAttrValues(): AttrValues {
    return AttrSpec.emptyAttrs(this.attrs)
  }

  /**
   * The attributes of whatever is created without any, in one shared record. Undefined when an attribute is required or
   * gets a new value each time.
   */
  getPresetAttrValues(): AttrValues | undefined {
    if (this.#presetAttrValues === undefined) {
      this.#presetAttrValues = AttrSpec.defaultAttrs(this.attrs) ?? null
    }
    return this.#presetAttrValues ?? undefined
  }

  isSettableAttrs(): boolean {
    return AttrSpec.isSettableAttrs(this.attrs)
  }

  settableAttrValues(values: unknown): AttrValues | undefined {
    return AttrSpec.settableAttrValues(this.attrs, values)
  }

  completeAttrValues(values?: AttrValues | null): AttrValues {
    return AttrSpec.completeAttrValues(this.attrs, values)
  }

  clearBackwardAttrValues(values?: AttrValues): AttrValues | undefined {
    return AttrSpec.clearBackwardAttrValues(this.attrs, values)
  }

  computeCopyableAttrValues(values: AttrValues): AttrValues {
    return AttrSpec.copyableAttrs(this.attrs, values)
  }
}
