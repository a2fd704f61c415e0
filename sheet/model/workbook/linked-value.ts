/*
 * Converts the values of linked workbooks between their saved form and the form that formulas use,
 * and compares the two without converting. Lists are walked recursively; errors are saved as an
 * object that holds their text.
 */
import { isList } from '#common/is-list.ts'
import { isRecord } from '#common/is-record.ts'
import * as errors from '../../syntax/error-values.ts'
import { type ErrorValue, errorsByText, isError } from '../../syntax/error-values.ts'
import type { LinkedValueJson } from './links-json.ts'

/** A stored value as formulas see it. */
export type LinkedValue = number | string | boolean | null | ErrorValue | readonly LinkedValue[]

export function readLinkedValue(json: LinkedValueJson | undefined): LinkedValue {
  if (isList(json)) return json.map(readLinkedValue)
  if (typeof json !== 'object' || json === null) return json ?? null
  // A text that the table lacks still reads as an error, `errors.error`.
  return errorsByText.get(json.error) ?? errors.error
}

export function writeLinkedValue(value: LinkedValue): LinkedValueJson {
  if (isList(value)) return value.map(writeLinkedValue)
  return isError(value) ? { error: value.message } : (value as LinkedValueJson)
}

export function equalsLinkedValue(value: LinkedValue, json: LinkedValueJson): boolean {
  if (isList(value)) {
    return (
      isList(json) &&
      value.length === json.length &&
      value.every((one, at) => equalsLinkedValue(one, json[at]!))
    )
  }
  // Strict, so a saved text "1" is not the number 1.
  if (!isError(value)) return value === json
  return isRecord(json) && json.error === value.message
}
