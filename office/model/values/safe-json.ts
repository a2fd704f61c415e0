import { parseJson } from '#common/parse-json.ts'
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
  const value = parseJson(text)
  return isRecord(value) ? value : undefined
}

/** Nothing for a text that isn't the JSON of a list. */
export function parseJsonListSafe(text: string | null | undefined): readonly unknown[] | undefined {
  const value = parseJson(text)
  return Array.isArray(value) ? value : undefined
}
