import { AttrSpec } from '../attrs/attr-spec.ts'
import type { AttrValues } from '../attrs/attr-values.ts'
import type { RenderSpec } from '../rendering/render-spec.ts'
import type { ParseContext } from '../schema/parse-context.ts'
import type { RenderOptions } from '../schema/render-options.ts'
import type { Schema } from '../schema/schema.ts'
import { TypeBase } from '../schema/type-base.ts'
import { mustOverride } from '../values/functions.ts'
import type { JsonConversionOptions } from './json-conversion.ts'
import { Mark } from './mark.ts'
import type { MarkSet } from './mark-set.ts'

/**
 * How a mark type's attributes are read from an element or a style value. False is no match, and null or nothing stands
 * for the preset mark.
 */
export type MarkMatcher<Args extends unknown[]> =
  AttrValues | null | ((...args: Args) => AttrValues | null | undefined | false)

export type MarkTypeClass = new (name: string, rank: number, schema: Schema) => MarkType

export interface MarkCssStyle {
  /** "append" joins the value to what other marks give for the same property */
  readonly type: 'overwrite' | 'append'
  readonly key: string
  readonly value: string
}

/** One kind of mark of a schema: how its marks are made, combined, drawn, read and written. */
export class MarkType extends TypeBase {
  /** The place in the schema's list, which sorts mark sets. */
  readonly rank: number
  presetMark: Mark | undefined
  defaultMark: Mark | undefined

  constructor(name: string, rank: number, schema: Schema) {
    super(name, schema)
    if (!Object.hasOwn(this.attrs, this.valueKey)) {
      throw new Error(`Attribute ${this.valueKey} is not defined in mark ${name}.`)
    }
    this.rank = rank
  }

  override getFreezeList(): string[] {
    return [...super.getFreezeList(), 'attrs']
  }

  override get classPrefix(): string {
    return 'orli-o-doc-pm-mark-'
  }

  get copyable(): boolean {
    return true
  }

  get clearable(): boolean {
    return true
  }

  get settable(): boolean {
    return true
  }

  /** Text typed behind the mark takes it on. */
  get inclusiveBefore(): boolean {
    return true
  }

  /** Marking a whole text block marks the block's own text style as well. */
  get supportTextblock(): boolean {
    return true
  }

  /** The same for the style of a list item's marker. */
  get supportListBlock(): boolean {
    return true
  }

  /** The attribute that holds the mark's value. */
  get valueKey(): string {
    return 'value'
  }

  get hasCss(): boolean {
    return false
  }

  /** Of types with `hasCss` only. */
  getCssStyle(_mark: Mark): MarkCssStyle | readonly MarkCssStyle[] {
    return mustOverride()
  }

  /** By how much the type shrinks its text, as super- and subscript do. */
  get fontSizeRatio(): number {
    return 1
  }

  /** Own comparisons of attributes whose values aren't simply equal or not, by name. */
  get checker(): Readonly<Record<string, (a: unknown, b: unknown) => boolean>> | undefined {
    return undefined
  }

  /** True for types that combine two marks instead of replacing one; they give the three below. */
  get supportMerge(): boolean {
    return false
  }

  /** Both marks together; `present` itself when `added` adds nothing. */
  merge(_present: Mark, _added: Mark): Mark {
    return mustOverride()
  }

  /** What stays of `present`: itself when nothing goes, null when all does. */
  split(_present: Mark, _removed: Mark): Mark | null {
    return mustOverride()
  }

  /** What both have in common; null for nothing. */
  intersect(_a: Mark, _b: Mark): Mark | null {
    return mustOverride()
  }

  get matchDOMTag(): Readonly<Record<string, MarkMatcher<[Element, ParseContext]>>> | undefined {
    return undefined
  }

  get matchDOMStyle():
    | Readonly<Record<string, MarkMatcher<[string, Element, ParseContext]>>>
    | undefined {
    return undefined
  }

  toDOM(_mark: Mark, _options: RenderOptions): RenderSpec | null {
    throw new Error('Failed to override MarkType.toDOM')
  }

  getDefaultValue(): unknown {
    return this.getDefaultAttrValues()[this.valueKey]
  }

  createDefaultMark(): Mark {
    return this.doCreate(this.getDefaultAttrValues())
  }

  /** The mark that says the same as no mark at all. */
  getDefaultMark(): Mark {
    this.defaultMark ??= this.createDefaultMark()
    return this.defaultMark
  }

  /** Whether the mark only takes away what the text may inherit, such as bold type. */
  takesAway(_mark: Mark): boolean {
    return false
  }

  createPresetMark(): Mark {
    return this.doCreate()
  }

  /** The mark that is meant when only the type is named. */
  getPresetMark(): Mark {
    this.presetMark ??= this.createPresetMark()
    return this.presetMark
  }

  /** Apps know it by both names. That of a mark only says whether the very mark is there. */
  isInSet(marks: MarkSet): Mark | null {
    return this.findFromSet(marks)
  }

  findFromSet(marks: MarkSet): Mark | null {
    return marks.find(mark => mark.type === this) ?? null
  }

  findIndexFromSet(marks: MarkSet): number {
    return marks.findIndex(mark => mark.type === this)
  }

  removeFromSet(marks: MarkSet): MarkSet {
    const index = this.findIndexFromSet(marks)
    return index === -1 ? marks : marks.toSpliced(index, 1)
  }

  /** Always a new mark. Without attributes, `create` gives the one preset mark instead. */
  doCreate(attrs?: AttrValues | null): Mark {
    return new Mark(this, AttrSpec.computeAttrs(this.attrs, attrs))
  }

  create(attrs?: AttrValues | null): Mark {
    if (!attrs || Object.keys(attrs).length === 0) return this.getPresetMark()
    return this.doCreate(attrs)
  }

  computeJsonConversionAttrs(mark: Mark, _options?: JsonConversionOptions): AttrValues {
    return mark.attrs
  }

  /** Makes the types of a schema; their order is their rank. */
  static compile(
    schema: Schema,
    list: readonly (readonly [name: string, type: MarkTypeClass])[],
  ): Record<string, MarkType> {
    const types: Record<string, MarkType> = Object.create(null)
    for (const [rank, [name, Type]] of list.entries()) {
      if (name in types) throw new RangeError(`Duplicate mark type name: ${name}`)
      types[name] = new Type(name, rank, schema)
    }
    return types
  }
}
