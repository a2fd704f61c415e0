import { isPlainObject } from 'es-toolkit'

export type DeepPartial<T> = T extends readonly unknown[]
  ? T
  : T extends object
    ? { [Key in keyof T]?: DeepPartial<T[Key]> | null }
    : T

/**
 * A new record: `base` with `changes` over it, plain records member by member. A value that is null
 * or missing in `changes` keeps that of `base`; lists and other objects are taken whole.
 */
export function deepMerge<T extends object>(
  base: T,
  ...changes: readonly (DeepPartial<T> | null | undefined)[]
): T {
  return changes.reduce<object>(mergeTwo, { ...base }) as T
}

function mergeTwo(base: object, changes: object | null | undefined): object {
  const merged: Record<string, unknown> = { ...base }
  for (const [key, value] of Object.entries(changes ?? {})) {
    // Assigning this key would change the record's prototype.
    if (value === null || value === undefined || key === '__proto__') continue
    const old = merged[key]
    merged[key] = isPlainObject(value) ? mergeTwo(isPlainObject(old) ? old : {}, value) : value
  }
  return merged
}
