import { own } from '#common/own.ts'
import type { AttrValues } from './attr-values.ts'

/** Whether there is a value; the empty text is none. */
export function isAttrSet(values: AttrValues, key: string): boolean {
  return (own(values, key) ?? '') !== ''
}

/** Each key's first value that is set, else null. */
export function mergeAttrs(
  keys: readonly string[],
  ...sources: readonly (AttrValues | null | undefined)[]
): Record<string, unknown> {
  const merged: Record<string, unknown> = {}
  for (const key of keys) {
    const source = sources.find(values => values && isAttrSet(values, key))
    merged[key] = source ? source[key] : null
  }
  return merged
}
