/*
 * For the components that apps add to the kit, which know these by the kit's names. The kit's own modules import the
 * originals.
 */

export { isBoolean, isEqual, isFunction, isNumber, isString, noop } from 'es-toolkit'
export { isDefined } from '#common/is-defined.ts'
export { isRecord as isObject } from '#common/is-record.ts'

export function isEmptyString(value: unknown): value is '' {
  return value === ''
}

export function isArray(value: unknown): value is unknown[] {
  return Array.isArray(value)
}

export function hasOwn<Key extends PropertyKey>(
  value: object,
  key: Key,
): value is Record<Key, unknown> {
  return Object.hasOwn(value, key)
}
