import { isPlainObject } from 'es-toolkit'
import { isFunction, isString } from './values.ts'

const memberNames = new RegExp(Object.getOwnPropertyNames(Object.prototype).join('|'), 'g')

/**
 * The chart library keeps the widths of texts in a plain object, by text: "__proto__" there would
 * change every object of the page. With an invisible character inside it is a text like others.
 */
export function toPlainTexts<T>(options: T): T
export function toPlainTexts(options: unknown): unknown {
  if (isString(options)) {
    return options.replace(memberNames, name => `${name[0]}\u2060${name.slice(1)}`)
  }
  if (Array.isArray(options)) return options.map(option => toPlainTexts(option))
  if (isPlainObject(options)) {
    // The library finds the slices that stand off by their names as keys (`selectedMap`).
    const entries = Object.entries(options)
    return Object.fromEntries(
      entries.map(([key, option]) => [toPlainTexts(key), toPlainTexts(option)]),
    )
  }
  if (!isFunction(options)) return options
  return (...args: never[]) => toPlainTexts(options(...args))
}
