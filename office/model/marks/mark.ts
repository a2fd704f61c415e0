/*
 * Joins a mark type with its attributes in one value that can be compared, put into sets and
 * written as JSON. Equality goes by type and attributes, and the set functions build on it to tell
 * whether a mark is already there. The instance methods pass the mark on to those functions, and
 * the static members offer the same functions under one class. JSON has three forms, object, text
 * and stream, all fed by `attrsToJSON`, so a type changes them in one place.
 */
import { isEqual } from 'es-toolkit'
import { own } from '#common/own.ts'
import type { AttrValues } from '../attrs/attr-values.ts'
import { setInlineStyle } from '../dom/css-values.ts'
import type { Schema } from '../schema/schema.ts'
import { TypedValue } from '../schema/typed-value.ts'
import { emptyArray, emptyObject } from '../values/empty.ts'
import { computeActiveMark } from './active-marks.ts'
import type { JsonConversionOptions, JsonStreamWriter } from './json-conversion.ts'
import {
  type MarkJson,
  type MarkJsonSet,
  mergeSetJSON,
  sameSetJSON,
  trimSetJSON,
} from './mark-json.ts'
import {
  addToSet,
  filterSet,
  intersectMarks,
  iterateMarks,
  iterateMarksAsMarks,
  type MarkSet,
  mergeSet,
  noMarks,
  removeFromSet,
  sameSet,
  setFrom,
  trimSet,
} from './mark-set.ts'
import { type MarkStyleOptions, setToStyle } from './mark-style.ts'
import type { MarkType } from './mark-type.ts'

/** A piece of formatting or an annotation of inline content: a value, compared by what it holds. */
export class Mark extends TypedValue<MarkType> {
  /**
   * The type must be the very same object. Each compiled schema has its own types, so marks of two
   * schemas are never equal, even with the same name and attributes.
   */
  eq(other: Mark): boolean {
    if (this === other) return true
    return this.type === other.type && this.#hasSameAttrs(other.attrs)
  }

  #hasSameAttrs(attrs: AttrValues): boolean {
    if (this.attrs === attrs) return true
    const { checker } = this.type
    if (!checker) return isEqual(this.attrs, attrs)
    // Goes through the names of both sides, so an attribute that only one mark has counts too: {a:
    // 1} against {a: 1, b: 2} also compares b.
    return Object.keys({ ...this.attrs, ...attrs }).every(key =>
      (own(checker, key) ?? isEqual)(own(this.attrs, key), own(attrs, key)),
    )
  }

  /**
   * Compares content: strong that is off isn't found in a set where strong is on.
   */
  isInSet(marks: MarkSet): boolean {
    return marks.some(mark => this.eq(mark))
  }

  addToSet(marks: MarkSet): MarkSet {
    // Calls the imported function, not this method. The set passed in isn't changed, so callers
    // must use the result.
    return addToSet(this, marks)
  }

  removeFromSet(marks: MarkSet): MarkSet {
    return removeFromSet(this, marks)
  }

  getValue<V = unknown>(): V {
    const value = this.getAttrValue<V>(this.type.valueKey)
    // Only null throws; undefined would be returned. `V` is the caller's claim and isn't checked.
    if (value === null) {
      throw new Error(`There is no valid value in attribute with name \`${this.type.valueKey}\`.`)
    }
    return value
  }

  toJSON(options: JsonConversionOptions = emptyObject): MarkJson {
    // With no attributes this spreads undefined, which adds nothing, and the name stands alone.
    return { _: this.name, ...this.attrsToJSON(options) }
  }

  toJSONString(options: JsonConversionOptions = emptyObject): string {
    // The comma comes with the attributes, so a mark without them gives no stray one.
    return `{"_":${JSON.stringify(this.name)}${this.attrsToJSONString(options)}}`
  }

  async toJSONStream(
    writer: JsonStreamWriter,
    options: JsonConversionOptions = emptyObject,
  ): Promise<void> {
    // Each write is awaited before the next, as the pieces make sense only in this order.
    await writer.write(`{"_":${JSON.stringify(this.name)}`)
    await this.attrsToJSONStream(writer, options)
    await writer.write('}')
  }

  /** Nothing when there are none. An attribute "_" would hide the type's name. */
  attrsToJSON(options: JsonConversionOptions = emptyObject): AttrValues | undefined {
    const { _: _hidden, ...attrs } = this.type.computeJsonConversionAttrs(this, options)
    return Object.keys(attrs).length > 0 ? attrs : undefined
  }

  /** The members as they follow the type's name in the mark's JSON. */
  attrsToJSONString(options: JsonConversionOptions = emptyObject): string {
    // Cuts off the outer braces: {"value":12} becomes "value":12. An empty object leaves an empty
    // text, which then gets no comma.
    const members = JSON.stringify(this.attrsToJSON(options) ?? {}).slice(1, -1)
    return members && `,${members}`
  }

  async attrsToJSONStream(
    writer: JsonStreamWriter,
    options: JsonConversionOptions = emptyObject,
  ): Promise<void> {
    const members = this.attrsToJSONString(options)
    if (members) await writer.write(members)
  }

  // The operations on sets of marks, under the names by which the engine calls them.
  static readonly none = noMarks
  static readonly setFrom = setFrom
  static readonly filterSet = filterSet
  static readonly mergeSet = mergeSet
  static readonly intersectMarks = intersectMarks
  static readonly iterateMarks = iterateMarks
  static readonly iterateMarksAsMarks = iterateMarksAsMarks
  static readonly sameSet = sameSet
  static readonly trimSet = trimSet
  static readonly sameSetJSON = sameSetJSON
  static readonly mergeSetJSON = mergeSetJSON
  static readonly trimSetJSON = trimSetJSON
  static readonly setToStyle = setToStyle
  static readonly computeActiveMark = computeActiveMark

  static setToDOMStyle(
    marks: MarkSet,
    element: ElementCSSInlineStyle,
    options?: MarkStyleOptions,
  ): void {
    setInlineStyle(element, setToStyle(marks, options))
  }

  static fromJSON(schema: Schema, json: MarkJson): Mark {
    const { _: name, ...attrs } = json
    // A name without attributes gives the type's shared preset mark, not a new one.
    return schema.markType(name).create(attrs)
  }

  static setToJSON(marks: MarkSet, options?: JsonConversionOptions): MarkJsonSet {
    // Empty sets share one list, so the result must not be written to.
    return marks.length > 0 ? marks.map(mark => mark.toJSON(options)) : emptyArray
  }

  static setFromJSON(schema: Schema, list?: MarkJsonSet | null): MarkSet {
    // Stored marks may come in any order: `setFrom` sorts them by rank and keeps the later of two
    // of one type. Without a list the result is `noMarks`.
    return setFrom(list?.map(json => schema.markFromJSON(json)))
  }
}
