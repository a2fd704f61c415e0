import { isRecord } from './records.ts'

/** For objects and lists. Nothing for what can't be written, and for what is empty: {} and [] take two characters. */
export function stringifyJsonSafe(value: unknown): string | undefined {
  try {
    const text = JSON.stringify(value)
    return text?.length > 2 ? text : undefined
  } catch {
    return undefined
  }
}

/** Nothing for a text that isn't the JSON of an object. */
export function parseJsonObjectSafe(
  text: string | null | undefined,
): Record<string, unknown> | undefined {
  if (!text) return undefined
  try {
    const value: unknown = JSON.parse(text)
    return isRecord(value) ? value : undefined
  } catch {
    return undefined
  }
}
