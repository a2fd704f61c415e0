import type { TextMeasures } from '../measuring/text-measures.ts'
import type { DrawingStyle } from './drawing-style.ts'
import { measureItem, resolveInlineStyle } from './inline-boxes.ts'
import { type InlineItem, toJoinedText } from './inline-items.ts'
import type { TextMeta } from './text-segmenter.ts'

/** The text that all that stands in a paragraph makes together, and which part of it each item is. */
export function joinItems(
  items: Iterable<InlineItem>,
  measures: TextMeasures,
  defaultStyle: DrawingStyle | undefined,
): { readonly text: string; readonly metas: readonly TextMeta[] } {
  const metas: TextMeta[] = []
  const texts: string[] = []
  let from = 0
  for (const item of items) {
    const text = toJoinedText(item)
    const to = from + text.length
    const style = resolveInlineStyle(item, { defaultStyle })
    metas.push({ item, from, to, style, metrics: measureItem(measures, item, style) })
    texts.push(text)
    from = to
  }
  return { text: texts.join(''), metas }
}
