import { isList } from '#common/is-list.ts'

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
    const own = copyPlain(one)
    // Assigned, this key would change what the copy is.
    if (key === '__proto__') Object.defineProperty(copy, key, { value: own, enumerable: true })
    else copy[key] = own
  }
  return copy as Value
}
