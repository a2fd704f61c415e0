import { isFunction, isString } from 'es-toolkit'
import { isDefined } from '#common/is-defined.ts'
import { trimTrailingNulls } from '#office/model/values/lists.ts'

export { isDefined, isFunction, isString }

export function isEmpty(value: unknown): value is null | undefined | '' {
  return !isDefined(value) || value === ''
}

/** Finite numbers only; a text is never a number, whatever it reads. */
export function isNumber(value: unknown): value is number {
  return Number.isFinite(value)
}

export function ensureString(value: unknown): string {
  return isDefined(value) ? String(value) : ''
}

/** Drops the missing entries at the end: of the list itself, or of a copy where one is asked for. */
export function trimArray<T>(list: T[], copyFirst = false): T[] {
  if (list.length === 0 || isDefined(list.at(-1))) return list
  return trimTrailingNulls(copyFirst ? [...list] : list)
}

export type JsonRecord = Readonly<Record<string, unknown>>

/** A record as a file has it: any member may be missing, or something else. */
export type Unchecked<T> = { readonly [Key in keyof T]?: unknown }
