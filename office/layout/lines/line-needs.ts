import { pxFromPt } from '#common/css-units.ts'
import type { InlineItem } from '#common/text/lines/inline-items.ts'
import { leastRoom } from '#common/text/lines/paragraph-rules.ts'

/**
 * px; `letters` is how high the largest ones are, `firstPicture` the picture that the text begins with, and `pictures` the
 * highest one where there is nothing else.
 */
export function measureNeeds(items: readonly InlineItem[], usualSize: unknown) {
  let letters = 1
  let width = 0
  for (const item of items) {
    const fontSize = String(item.style?.fontSize ?? usualSize)
    const size = Number.parseFloat(fontSize) || 0
    letters = Math.max(letters, fontSize.endsWith('pt') ? pxFromPt(size) : size)
    if (isSeen(item)) width = Math.max(width, leastRoom)
    if (item.type === 'object') width = Math.max(width, item.size?.width ?? 0)
  }
  const heights = items.filter(isSeen).map(pictureHeightOf)
  const pictures = heights.includes(0) ? 0 : Math.max(0, ...heights)
  return { letters, width, firstPicture: heights[0] ?? 0, pictures }
}

const pictureHeightOf = (item: InlineItem): number =>
  item.type === 'object' ? (item.size?.height ?? 0) : 0

/** Spaces and tabs need no room of their own: people put them beside drawings, as they do with empty lines. */
function isSeen(item: InlineItem): boolean {
  if (item.type === 'text') return item.text.trim() !== ''
  if (item.type === 'break' || item.type === 'tab') return false
  return item.type !== 'object' || item.size !== undefined || Boolean(item.inlineText)
}
