import type { TextDirection } from '#common/text/characters/text-direction.ts'
import type { InlineItem } from '#common/text/lines/inline-items.ts'
import type { InlineResult } from '#common/text/lines/line-results.ts'
import { isTitle } from '#common/text/measuring/text-spacing.ts'
import { setInlineResult } from './element-results.ts'
import { evenOutCapitals, type FittedText, fitLetters } from './fit-letters.ts'
import type { InlineDomIterator } from './inline-dom-iterator.ts'
import { drawTab } from './tab-leader.ts'

/**
 * Cuts out the elements of one line, from where the iterator stands on, and draws them as wide as they were measured: tabs reach
 * up to their stops, and letters fit their fonts.
 */
export function takeLineFragment(
  iterator: InlineDomIterator<InlineItem>,
  inlines: readonly InlineResult[],
  lineWidth: number,
  direction: TextDirection,
): DocumentFragment {
  const isInTitle = isTitle(inlines.map(({ text }) => text).join(''))
  const fitted: FittedText[] = []
  for (const inline of inlines) {
    const value = iterator.getValue()
    if (!value) break
    if (!isItemOf(value.data, inline)) {
      // These aren't the elements that were measured: all that are left go into this line.
      iterator.end()
      break
    }
    if (inline.item.type === 'tab') {
      drawTab(value.el, inline, lineWidth, direction)
      // Text behind a tab has to start at the stop, so it shares no space with the text before.
      evenOutCapitals(fitted.splice(0))
    }
    if (inline.item.type === 'text') {
      const text = fitLetters(value.el, inline.text, inline.displayStyle, isInTitle)
      if (text) fitted.push(text)
    }
    setInlineResult(value.el, inline)
    iterator.next()
  }
  evenOutCapitals(fitted)
  const container = iterator.getContainer()
  const fragment = container.ownerDocument.createDocumentFragment()
  const next = iterator.getValue()?.el ?? null
  for (let at = container.firstChild; at && at !== next; at = container.firstChild) {
    fragment.append(at)
  }
  return fragment
}

/** A text is as long as the element that it is in, as both were cut where the line ends. */
function isItemOf(item: InlineItem, { item: placed, text }: InlineResult): boolean {
  return item.type === placed.type && (item.type !== 'text' || item.text.length === text.length)
}
