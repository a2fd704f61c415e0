import type { ErrorValue } from '../../syntax/error-values.ts'
import {
  type Converter,
  countConstant,
  toBoolean,
  toComplexText,
  toInteger,
  toNumberValue,
} from './converters.ts'
import type { EvalValue } from './eval-value.ts'
import {
  filledReading,
  keepFormatReading,
  keepNullReading,
  plainReading,
  type ReadingOptions,
} from './reading-options.ts'
import { toText } from './to-text.ts'

/** How a function takes one of its arguments. `Value` is what its implementation receives. */
export interface Argument<Value> {
  /** Null leaves the value as it was read. */
  readonly convert: Converter | null
  readonly scope: ArgumentScope
  readonly reading: ReadingOptions
  /** Converts a constant that stands in the formula itself, as in =SUM("5"). Null treats it like the value of a cell. */
  readonly readConstant: Converter | null
  /** A range has all its cells, also those beyond the end of its sheet. */
  readonly keepsSize: boolean
  /** Otherwise the first error among the arguments is the function's result. */
  readonly takesErrors: boolean
  readonly isOptional: boolean
  /** What editors call it, whatever becomes of `convert` */
  readonly kind?: 'number' | 'logical' | 'text'
  /** Known to the compiler alone: no argument has it. A copy for other values is cast to `Argument<never>` for its sake. */
  readonly type?: Value
}

/** How the arguments of a call are taken, by position. Calls may have fewer, and wrong ones more. */
export type Arguments = readonly Argument<unknown>[]

/**
 * An `element` is one value, and the function runs once for each one of a range or an array. A `single`
 * one must be one value. A `whole` one comes with all its rows, each value converted. A `reference` is
 * not read at all; nor is a `branch`, unless the function runs for several elements.
 */
export type ArgumentScope = 'element' | 'single' | 'whole' | 'reference' | 'branch'

/** A value as it was read. Nothing at all is an argument that was left out. */
export type Plain = number | string | boolean | null | undefined

/** One value, or rows of them. */
export type Whole<Value> = Value | readonly (readonly Value[])[]

export const anything: Argument<Plain> = {
  convert: null,
  scope: 'element',
  reading: plainReading,
  readConstant: null,
  keepsSize: true,
  takesErrors: false,
  isOptional: false,
}
export const number = converted<number>(toNumberValue, 'number')
/** Rounded down. */
export const integer = converted<number>(toInteger, 'number')
export const boolean = converted<boolean>(toBoolean, 'logical')
export const text = converted<string>(toText, 'text')
export const complexText = converted<string>(toComplexText, 'text')

export const reference: Argument<EvalValue> = { ...anything, scope: 'reference' } as Argument<never>
export const branch: Argument<EvalValue | Plain | ErrorValue> = {
  ...anything,
  scope: 'branch',
  takesErrors: true,
}

/** Comes as undefined when it is left out. Arguments that aren't optional are then 0, FALSE or the empty text. */
export function optional<Value>(argument: Argument<Value>): Argument<Value | undefined> {
  return { ...argument, isOptional: true }
}

/** Comes as undefined when nothing stands before its comma, as in =SEQUENCE(,3). The comma must be there. */
export function omittable<Value>(argument: Argument<Value>): Argument<Value | undefined> {
  const { convert } = argument
  const convertGiven: Converter | null =
    convert && ((value, context) => (value === undefined ? undefined : convert(value, context)))
  return { ...argument, convert: convertGiven }
}

/** Nothing is converted where a list has no value: that may come as null. */
export function whole<Value>(argument: Argument<Value>): Argument<Whole<Value | null>> {
  return { ...(argument as Argument<never>), scope: 'whole', keepsSize: false }
}

/** As `whole`, for functions that go through several ranges side by side. */
export function aligned<Value>(argument: Argument<Value>): Argument<Whole<Value | null>> {
  return { ...whole(argument), keepsSize: true }
}

/** As `whole`, for functions to which empty cells are nothing: rows come without them. */
export function filled<Value>(argument: Argument<Value>): Argument<Whole<Value | null>> {
  const { reading } = argument
  return { ...whole(argument), reading: { ...reading, ...filledReading } }
}

export function single<Value>(argument: Argument<Value>): Argument<Value> {
  return { ...argument, scope: 'single' }
}

/** References that name nothing come as values that are errors. */
export function withErrors(argument: Argument<EvalValue>): Argument<EvalValue>
export function withErrors<Value>(argument: Argument<Value>): Argument<Value | ErrorValue>
export function withErrors<Value>(argument: Argument<Value>): Argument<Value | ErrorValue> {
  return { ...argument, takesErrors: true }
}

/** Empty cells come as null. */
export function keepNull<Value>(argument: Argument<Value>): Argument<Value> {
  return { ...argument, reading: { ...argument.reading, ...keepNullReading } }
}

/** The formula shows its result in the number format of the cells. */
export function keepFormat<Value>(argument: Argument<Value>): Argument<Value> {
  return { ...argument, reading: { ...argument.reading, ...keepFormatReading } }
}

/** Constants written into the formula count as numbers, as they don't in cells. */
export function countConstants<Value>(
  argument: Argument<Value>,
  readConstant: Converter = countConstant,
): Argument<Value> {
  return { ...argument, readConstant }
}

function converted<Value>(convert: Converter, kind: Argument<Value>['kind']): Argument<Value> {
  return { ...(anything as Argument<never>), convert, kind }
}
