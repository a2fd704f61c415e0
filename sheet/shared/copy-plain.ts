import { isList } from '#common/is-list.ts'
import { setOwn } from '#common/own.ts'

/**
 * A copy of data as JSON has it: lists, records and simple values. `structuredClone` takes some ten times as
 * long, which shows in the records of a hundred thousand cells. It is used for all other objects, such as dates.
 */
export function copyPlain<Value>(value: Value): Value {
  if (typeof value !== 'object' || value === null) return value
  if (isList(value)) return value.map(copyPlain) as Value
  const prototype = Object.getPrototypeOf(value)
  if (prototype !== Object.prototype && prototype !== null) return structuredClone(value)
  const copy: Record<string, unknown> = {}
  for (const [key, one] of Object.entries(value)) {
    setOwn(copy, key, copyPlain(one))
  }
  return copy as Value
}
