import type { TextDirection } from '#common/text/characters/text-direction.ts'
import type { LineSpace, LineSpaceRecord } from '#common/text/lines/line-results.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { paragraphState, type TextRectInfo } from '#office/schema/node-state.ts'
import type { LineValues } from './line-creator.ts'
import type { LineDecoration } from './line-decorator.ts'
import type { TextAligner } from './text-aligner.ts'

const noTextRect: TextRectInfo = { left: 0, width: 0 }

/** The first line has an indent of its own at the side where its text begins: the right one for text that runs left. */
export function findFirstLineSpace(
  paragraph: Node,
  direction: TextDirection,
  prefix: LineDecoration | undefined,
): LineSpaceRecord {
  const { text_rect_info: others, first_text_rect_info: first } = paragraphState(paragraph)
  const left = direction === 'rtl' ? others?.left : first?.left
  const space = findLineSpace(paragraph, first && { ...first, left: left ?? first.left })
  return prefix ? { ...space, filled: { ...prefix.metrics, width: prefix.textBoxRight } } : space
}

/** The paragraph's lines are as wide as its parent's text; their margins keep the text in its own room. */
export function findLineSpace(paragraph: Node, rect: TextRectInfo = noTextRect): LineSpaceRecord {
  const outer = paragraphState(paragraph).parent_text_rect_info ?? noTextRect
  const start = rect.left - outer.left
  return { width: outer.width, margin: [start, outer.width - start - rect.width] }
}

/** A marker stands before the text, and may reach out to the left. */
export function findLineRanges(
  width: number,
  space: LineSpace,
  aligner: TextAligner,
  direction: TextDirection,
  prefix: LineDecoration | undefined,
): Pick<LineValues, 'lineContentRange' | 'inlineRange' | 'inlineContentRange'> {
  const start = space.margin[0]
  const [from, to] = aligner.computeAlignedContentRange(width, space.total, direction)
  return {
    lineContentRange: [start, start + space.total],
    inlineRange: [start + from - (prefix?.textBoxLeft ?? 0), start + to],
    inlineContentRange: [start + from + (prefix?.textBoxRight ?? 0), start + to],
  }
}
