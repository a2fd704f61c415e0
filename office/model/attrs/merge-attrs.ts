import { own } from '#common/own.ts'
import type { AttrValues } from './attr-values.ts'

/** Each key's first value that is neither missing nor the empty text, else null. */
export function mergeAttrs(
  keys: readonly string[],
  ...sources: readonly (AttrValues | null | undefined)[]
): Record<string, unknown> {
  const merged: Record<string, unknown> = {}
  for (const key of keys) {
    const source = sources.find(values => values && (own(values, key) ?? '') !== '')
    merged[key] = source ? source[key] : null
  }
  return merged
}
