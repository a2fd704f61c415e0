import type { MarkJson, NodeJson } from '../../document-json.ts'
import { layOutText } from '../../measuring/lay-out-text.ts'

/** px of a text that stands in one line */
export function textWidth(text: string, marks: readonly MarkJson[]): number {
  const paragraph: NodeJson = { type: 'paragraph', content: [{ type: 'text', text, marks }] }
  return layOutText([paragraph], Number.POSITIVE_INFINITY).lines[0]?.width ?? 0
}
