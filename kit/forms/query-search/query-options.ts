import { isEqual } from 'es-toolkit'
import type { Block } from './blocks.ts'
import type { Category, Operator } from './clause-blocks.ts'

/** How a record is offered while the person types */
export interface HintOptions {
  /** False: the category is never offered. */
  readonly show?: boolean
  /**
   * In place of the beginning of the title: false leaves the record out, and a number is its
   * priority.
   */
  readonly searchFunc?: (prefix: string, option: QueryOption) => unknown
  /** Higher ones come first. */
  readonly priority?: number
  /** A few words at the end of the row */
  readonly prompt?: string
  /** The host draws the row. */
  readonly useSlot?: boolean
  /** The group in which the record is listed, by its name in `GroupingInfo` */
  readonly grouping?: { readonly by: string }
}

/** Of hints and groups that name none, or 0 */
export const usualPriority = 10

/** A word of the query language: as it is typed, and as the server knows it */
export interface QueryOption {
  readonly title: string
  readonly value?: unknown
  readonly hint?: HintOptions
}

export interface CategoryOption extends QueryOption {
  /** Says alone whether a word is this category. */
  readonly condition?: (block: Block) => boolean
}

export interface OperatorOption extends QueryOption {
  /** Goes behind the operator when that is chosen; the caret goes to its first "|". */
  readonly autoPatch?: string
}

export type ValueOption = QueryOption

export interface ValueTypeInfo {
  readonly dateFormat?: string
  readonly validValues?: readonly ValueOption[]
  readonly validFunc?: (block: Block) => unknown
}

/** What an operator accepts: a kind of values, these values, or those that pass a test. */
export type ValueTypes =
  | string
  | readonly ValueOption[]
  | ((block: Block) => unknown)
  | { readonly type: string; readonly info?: ValueTypeInfo }

export type FetchOperators = (category: Category) => readonly OperatorOption[] | undefined
export type FetchValueTypes = (operator: Operator) => ValueTypes | undefined

export type MatchBy = 'title' | 'value' | 'both'

/** Whether a word means the option. One without a value, or with 0 or false, is stored by its title. */
export function isMeant(
  option: QueryOption,
  word: { readonly text?: string | undefined; readonly value?: unknown },
  matchBy: MatchBy,
): boolean {
  if (matchBy !== 'value' && option.title !== word.text) return false
  if (matchBy === 'title' || isEqual(option.value, word.value)) return true
  return !option.value && option.title === word.value
}
