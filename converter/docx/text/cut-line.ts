import type { NodeJson } from '../../document-json.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import { layOutText } from '../../measuring/lay-out-text.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import { round } from '../../round.ts'
import { type BoxChange, hasText, lineWidthOf, type StoredBox } from './stored-box.ts'

/** A line with less than this share of it in its box isn't missed; one with all but its distance from the next is whole. */
const leastSeen = 0.3
const wholeFrom = 0.9
/** Nobody can read a line of which less is seen. */
const readFrom = 0.55

/** The share of their height that lines keep which come closer */
const closestLines = 0.87

/** px between the text and the edges of a box that is nearly too low for it */
const leastInset = 2

/** px from the top of the text, or of its box */
interface Line {
  readonly top: number
  readonly bottom: number
}

interface Look {
  /** px of the lines */
  readonly width: number
  readonly usual: UsualLook
}

/** What it takes that the end of a box cuts through none of its lines. The box has text, which begins at its top. */
export function keepLinesWhole(box: StoredBox, usual: UsualLook): BoxChange | undefined {
  const { blocks, height, insets } = box
  const look = { width: lineWidthOf(box), usual }
  const text = blocks.slice(0, blocks.findLastIndex(hasText) + 1)
  const lines = linesOf(text, look).map(line => moveDown(line, insets.top))
  const last = lines.at(-1)!
  if (last.top > height - leastSeen * heightOf(last)) return hideSmudge(lines, box)
  if (last.top + wholeFrom * heightOf(last) <= height - insets.bottom) return undefined
  const closer = closerLines(text, height - 2 * leastInset, look)
  if (!closer) return { insets: { bIns: 0 }, height: round(last.bottom) }
  // The room around the text gives way first, which nobody misses, then that between its lines.
  const above = Math.min(insets.top, height - leastInset - closer.height)
  return {
    insets: { tIns: round(above), bIns: round(height - above - closer.height) },
    blocks: [...closer.text, ...blocks.slice(text.length)],
  }
}

/** What is left of a line above the end of its box is nothing but a smudge. */
function hideSmudge(lines: readonly Line[], { height, insets }: StoredBox): BoxChange | undefined {
  const end = height - insets.bottom
  const cut = lines.find(line => line.top < end && line.bottom > end)
  const isSmudge = cut && end - cut.top < readFrom * heightOf(cut)
  return isSmudge ? { insets: { bIns: round(height - cut.top) } } : undefined
}

/** The text in lines that come as much closer as it takes to be `room` px high. Undefined where that isn't enough. */
function closerLines(
  text: readonly NodeJson[],
  room: number,
  look: Look,
): { text: readonly NodeJson[]; height: number } | undefined {
  for (let share = 1; share > closestLines; share -= 0.01) {
    const closer = share === 1 ? text : text.map(block => withLines(block, share, look.usual))
    const height = linesOf(closer, look).at(-1)!.bottom
    if (height <= room) return { text: closer, height }
    if (height * closestLines > room * share) return undefined
  }
  return undefined
}

function withLines(block: NodeJson, share: number, usual: UsualLook): NodeJson {
  const { type, attrs } = block
  // Headings have usual lines of their own.
  if (type !== 'paragraph' || (attrs?.headingId && !attrs.lineHeight)) return block
  const lineHeight = round(share * Number(attrs?.lineHeight ?? usual.lineHeight ?? 1))
  return { ...block, attrs: { ...attrs, lineHeight } }
}

const heightOf = ({ top, bottom }: Line) => bottom - top
const moveDown = ({ top, bottom }: Line, by: number): Line => ({
  top: top + by,
  bottom: bottom + by,
})

/** px; of a table only the end counts */
const rowHeight = 20

function linesOf(blocks: readonly NodeJson[], { width, usual }: Look): Line[] {
  let bottom = 0
  return blocks.flatMap(block => {
    const { type, attrs } = block
    if (type !== 'paragraph') {
      bottom += blocksHeight([block], width, usual)
      return { top: bottom - rowHeight, bottom }
    }
    bottom += Number(attrs?.paddingTop ?? usual.before ?? 0)
    const lines = layOutText([block], width, usual).lines.map(({ height }) => {
      const top = bottom
      bottom += height
      return { top, bottom }
    })
    bottom += Number(attrs?.paddingBottom ?? usual.after ?? 0)
    return lines
  })
}
