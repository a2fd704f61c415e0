import { BoundedCache } from '#common/bounded-cache.ts'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import { layOutText } from '../../measuring/lay-out-text.ts'

/** Markers and dots come again and again; longer texts hardly do. */
const longestKept = 12
const mostKept = 500
/** The widths stand in objects, as the cache holds nothing else. */
const known = new BoundedCache<string, { readonly width: number }>(mostKept)

/** px of a text that stands in one line */
export function textWidth(text: string, marks: readonly MarkJson[]): number {
  if (text.length > longestKept) return measure(text, marks)
  const key = JSON.stringify([text, marks])
  let found = known.get(key)
  if (!found) {
    found = { width: measure(text, marks) }
    known.set(key, found)
  }
  return found.width
}

function measure(text: string, marks: readonly MarkJson[]): number {
  const paragraph: NodeJson = { type: 'paragraph', content: [{ type: 'text', text, marks }] }
  return layOutText([paragraph], Number.POSITIVE_INFINITY).lines[0]?.width ?? 0
}
