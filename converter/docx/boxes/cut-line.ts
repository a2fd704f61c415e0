import type { NodeJson } from '../../document-json.ts'
import { fitText } from '../../fitting/fit-text.ts'
import {
  type SetText,
  type TextRoom,
  type Tightness,
  untightened,
} from '../../fitting/fittable-text.ts'
import {
  endOf,
  endRules,
  isInWholeBox,
  leastInset,
  readFrom,
  wholeFrom,
} from '../../fitting/fitting-rules.ts'
import { closerBox } from '../../fonts/line-box.ts'
import { blocksHeight } from '../../measuring/blocks-height.ts'
import { type DrawnLine, layOutText } from '../../measuring/lay-out-text.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import { lineBoxOf } from '../../node-attrs.ts'
import { round } from '../../round.ts'
import { type BoxChange, hasText, lineWidthOf, type StoredBox } from './stored-box.ts'

/** A text with the px from its top to that of each line. */
interface TextInBox extends SetText {
  readonly tops: readonly number[]
}

/**
 * The change with which the end of a box no longer cuts through a line. Undefined where it cuts through none, and where nothing
 * helps. The box has text, which begins at its top.
 */
export function keepLinesWhole(box: StoredBox, usual: UsualLook): BoxChange | undefined {
  const { blocks, height, insets } = box
  const text = blocks.slice(0, blocks.findLastIndex(hasText) + 1)
  const width = lineWidthOf(box)
  const room: TextRoom = {
    height: height - insets.top - insets.bottom,
    around: { above: insets.top, below: insets.bottom },
  }
  const set = ({ lineHeight }: Tightness) =>
    setBlocks(withLines(text, lineHeight, usual), width, usual)
  const fitted = fitText({ fit: 'unsaid', hasStandIn: false, set }, room, endRules)
  // Lines that had to come closer stand elsewhere now, so the box has to be set to them.
  const isCloser = fitted.paragraphs !== text
  const end = isCloser ? 'cut' : endOf(fitted, room)
  if (end === 'whole') return undefined
  if (end === 'hidden') return endWithLine(fitted, box)
  if (!isInWholeBox(fitted, room)) {
    return { insets: { bIns: 0 }, height: round(insets.top + fitted.height) }
  }
  const above = Math.min(insets.top, height - leastInset - fitted.height)
  return {
    insets: { tIns: round(above), bIns: round(height - above - fitted.height) },
    blocks: [...fitted.paragraphs, ...blocks.slice(text.length)],
  }
}

/** For a text that goes on below its box: has the box end between two lines, by the room that it keeps below the text. */
function endWithLine(
  { tops, lines }: TextInBox,
  { height, insets }: StoredBox,
): BoxChange | undefined {
  const room = height - insets.top
  const end = room - insets.bottom
  const cut = tops.findIndex((top, at) => top < end && top + lines[at]!.height > end)
  if (cut < 0) return undefined
  const [top, line] = [tops[cut]!, lines[cut]!.height]
  if (top + wholeFrom * line <= room) {
    return { insets: { bIns: round(Math.max(0, room - top - line)) } }
  }
  // Without its first line, a text would be gone: the room above gives way, too.
  const mostSeen = height - top
  if (cut === 0 && mostSeen >= readFrom * line) {
    return { insets: { tIns: round(Math.max(0, mostSeen - line)), bIns: 0 } }
  }
  // What is left of a line that nobody can read is a smudge: the box ends above it.
  return end - top < readFrom * line ? { insets: { bIns: round(room - top) } } : undefined
}

function withLines(
  blocks: readonly NodeJson[],
  share: number,
  usual: UsualLook,
): readonly NodeJson[] {
  if (share === untightened.lineHeight) return blocks
  return blocks.map(block => {
    const { type, attrs } = block
    // Headings have usual lines of their own.
    if (type !== 'paragraph' || attrs?.lineHeight !== undefined) return block
    if (attrs?.headingId && !attrs.lineBox) return block
    const lineBox = lineBoxOf(block) ?? usual.lineBox
    return lineBox ? { ...block, attrs: { ...attrs, lineBox: closerBox(lineBox, share) } } : block
  })
}

/** px of the line that stands for a table, at its end */
const rowHeight = 20

/** Ends with its last line, without the space below that. */
function setBlocks(blocks: readonly NodeJson[], width: number, usual: UsualLook): TextInBox {
  const lines: DrawnLine[] = []
  const tops: number[] = []
  let bottom = 0
  const add = (line: DrawnLine) => {
    tops.push(bottom)
    lines.push(line)
    bottom += line.height
  }
  for (const [paragraph, block] of blocks.entries()) {
    const { type, attrs } = block
    if (type !== 'paragraph') {
      bottom += blocksHeight([block], width, usual) - rowHeight
      add({ paragraph, node: 0, offset: 0, height: rowHeight, width })
      continue
    }
    bottom += Number(attrs?.paddingTop ?? usual.before ?? 0)
    for (const line of layOutText([block], width, usual).lines) add({ ...line, paragraph })
    bottom += Number(attrs?.paddingBottom ?? usual.after ?? 0)
  }
  const height = tops.at(-1)! + lines.at(-1)!.height
  return { paragraphs: blocks, usual, width, lines, tops, height }
}
