import { fontSizeInPx } from '#common/fonts/css-font.ts'
import type { TextDirection } from '#common/text/characters/text-direction.ts'
import type { DrawingStyle } from '#common/text/lines/drawing-style.ts'
import { type InlineItem, toJoinedText } from '#common/text/lines/inline-items.ts'
import { leastRoom } from '#common/text/lines/paragraph-rules.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { getLineHeight } from './paragraph-line-height.ts'

/** What every line of a paragraph takes; px. */
export interface LineNeeds {
  readonly height: number
  /** of the first one, which may begin with a picture */
  readonly firstHeight: number
  /** 0 where there is nothing to be seen: such a line stands beside anything that leaves some room */
  readonly width: number
  /** offsets of the paragraph's joined text at which lines begin that stand below all drawings beside the text */
  readonly clearLines: ReadonlySet<number>
  readonly direction: TextDirection
}

/** `usualSize` is the font size of texts that say none. */
export function measureNeeds(
  paragraph: Node,
  items: readonly InlineItem[],
  usualSize: DrawingStyle['fontSize'],
  direction: TextDirection,
): LineNeeds {
  let largestLetters = 1
  let width = 0
  for (const item of items) {
    const size = fontSizeInPx(item.style?.fontSize ?? usualSize ?? 0) || 0
    largestLetters = Math.max(largestLetters, size)
    if (isSeen(item)) width = Math.max(width, leastRoom)
    if (item.type === 'object') width = Math.max(width, item.size?.width ?? 0)
  }
  const pictureHeights = items.filter(isSeen).map(pictureHeightOf)
  const [first = 0] = pictureHeights
  // The pictures only say how high all lines are where the paragraph holds nothing else.
  const pictures = pictureHeights.includes(0)
    ? 0
    : pictureHeights.reduce((highest, each) => Math.max(highest, each), 0)
  const height = Math.max(getLineHeight(paragraph, largestLetters), pictures)
  return {
    height,
    firstHeight: Math.max(height, first),
    width,
    clearLines: findClearLines(items),
    direction,
  }
}

function findClearLines(items: readonly InlineItem[]): Set<number> {
  const starts = new Set<number>()
  let at = 0
  for (const item of items) {
    at += toJoinedText(item).length
    if (item.type === 'break' && item.goesBelow) starts.add(at)
  }
  return starts
}

const pictureHeightOf = (item: InlineItem): number =>
  item.type === 'object' ? (item.size?.height ?? 0) : 0

/** Spaces and tabs need no room of their own: people put them beside drawings, as they do with empty lines. */
function isSeen(item: InlineItem): boolean {
  if (item.type === 'text') return item.text.trim() !== ''
  if (item.type === 'break' || item.type === 'tab') return false
  return item.size !== undefined || Boolean(item.inlineText)
}
