/*
 * Small operations on records. What they make has no inherited members, so that any name from a file
 * is a plain key in it. Apps get all of them; the engine itself calls only some.
 */

import { isRecord } from '#common/is-record.ts'

export type Dictionary<T = unknown> = Record<string, T>

export { isRecord }

type Visitor<T, R> = (value: T, key: string, record: Readonly<Dictionary<T>>) => R

function newRecord<T>(): Dictionary<T> {
  return Object.create(null)
}

export function asObjectOrNull<T>(value: T): (T & object) | null {
  return typeof value === 'object' ? value : null
}

export function orNewObject<T extends object>(value: T | null | undefined): T | Dictionary<never> {
  return value || newRecord<never>()
}

/** A result of true stops the walk. */
export function forEachEntry<T>(record: Readonly<Dictionary<T>>, visit: Visitor<T, unknown>): void {
  for (const [key, value] of Object.entries(record)) if (visit(value, key, record) === true) return
}

export function reduceObject<T, A>(
  record: Readonly<Dictionary<T>>,
  reducer: (accumulator: A, value: T, key: string, record: Readonly<Dictionary<T>>) => A,
  initial: A,
): A {
  return Object.entries(record).reduce(
    (accumulator, [key, value]) => reducer(accumulator, value, key, record),
    initial,
  )
}

/** From each value to its key; the last of equal values wins. */
export function invertObject(record: Readonly<Dictionary<PropertyKey>>): Dictionary<string> {
  const inverse = newRecord<string>()
  for (const [key, value] of Object.entries(record)) inverse[String(value)] = key
  return inverse
}

export function mapValues<T, R>(
  record: Readonly<Dictionary<T>>,
  visit: Visitor<T, R>,
  receiver?: unknown,
): Dictionary<R> {
  const mapped = newRecord<R>()
  for (const [key, value] of Object.entries(record)) {
    mapped[key] = visit.call(receiver, value, key, record)
  }
  return mapped
}

export function findKey<T>(
  record: Readonly<Dictionary<T>>,
  predicate: Visitor<T, unknown>,
  receiver?: unknown,
): string | null {
  const found = Object.entries(record).find(([key, value]) =>
    predicate.call(receiver, value, key, record),
  )
  return found ? found[0] : null
}

export function everyEntry<T>(
  record: Readonly<Dictionary<T>>,
  predicate: Visitor<T, unknown>,
  receiver?: unknown,
): boolean {
  return Object.entries(record).every(([key, value]) =>
    predicate.call(receiver, value, key, record),
  )
}

/** Inherited members count too. */
export function isEmptyObject(value: object): boolean {
  for (const _key in value) return false
  return true
}

/** Copies the members that are set. */
export function pickInto<T extends object>(
  target: T,
  source: Readonly<Dictionary>,
  keys: readonly string[],
): T {
  for (const key of keys) if (source[key] !== undefined) Reflect.set(target, key, source[key])
  return target
}

export function pick<T>(source: Readonly<Dictionary<T>>, keys: readonly string[]): Dictionary<T> {
  return pickInto(newRecord<T>(), source, keys)
}

/**
 * Copies the source's members, inherited ones too, or just the `keys` that are set, onto the target, a
 * copy of it, or a new record.
 */
export function extendObject(
  source: Readonly<Dictionary> | null | undefined,
  target?: Dictionary | null,
  copyTarget = false,
  keys: true | readonly string[] = true,
): Dictionary {
  const extended = copyTarget ? deepCopyJson(target) : orNewObject(target)
  if (!source) return extended
  if (keys !== true) return pickInto(extended, source, keys)
  for (const key in source) setMember(extended, key, source[key])
  return extended
}

function setMember(target: Dictionary, key: string, value: unknown): void {
  if (key !== '__proto__') {
    target[key] = value
    return
  }
  // An assignment would change what a plain target inherits.
  const member = { value, configurable: true, enumerable: true, writable: true }
  Object.defineProperty(target, key, member)
}

/** Nothing, like every other falsy value, gives a new record. */
export function deepCopyJson<T>(value: T): T & Dictionary {
  if (!value) return newRecord() as T & Dictionary
  return JSON.parse(JSON.stringify(value), (_key, member) =>
    isRecord(member) ? Object.assign(newRecord(), member) : member,
  )
}

/** Each name's place in the list. */
export function makeEnum<K extends string>(names: readonly K[]): Readonly<Record<K, number>> {
  const places = newRecord<number>()
  for (const [place, name] of names.entries()) places[name] = place
  return Object.freeze(places) as Readonly<Record<K, number>>
}
