import { isDefined, isNumber } from '../values.ts'

/** A plain value of a configuration item. */
export interface ConfigKey<T> {
  /** what counts while nothing is stored */
  readonly fallback: T
  /** the form in which a value is stored; null removes the key */
  readonly store?: (value: unknown) => unknown
}

export type ConfigKeys = Readonly<Record<string, ConfigKey<unknown>>>

/** Stored as it is given. */
export function plain<T>(fallback: T): ConfigKey<T> {
  return { fallback }
}

/** Removed by a missing value: a key whose default is true would otherwise turn to false. */
export function flag(fallback: boolean): ConfigKey<boolean> {
  return { fallback, store: value => (isDefined(value) ? Boolean(value) : null) }
}

/** Anything but a finite number removes the key. */
export function finite<T extends number | null>(fallback: T): ConfigKey<number | T> {
  return { fallback, store: value => (isNumber(value) ? value : null) }
}
