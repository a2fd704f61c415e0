import type { BoundingBox } from '#office/drawing/math/bounding-box.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { PmElementTextIterator } from '#office/view/core/pm-element/pm-element-iterator.ts'

/** px by which a line's overlay shows that the selection goes on after it */
const lineEndWidth = 6

export interface CoveredRange {
  readonly from: number
  readonly to: number
}

export interface CoveredLine {
  readonly line: Element
  /** px from the start of the line's content */
  readonly rect: BoundingBox
}

/** px from the start of the line's content */
export type Sides = Pick<BoundingBox, 'left' | 'right'>

export interface CoverOptions {
  readonly extendLineEnd: boolean
  /** px from the start of the line's content to the caret at an offset in the line */
  measureCaret(line: Element, offset: number): number
  /**
   * Where the text between the offsets stands in a line that also runs from right to left: there, neighbours
   * in the text may stand apart. Nothing for other lines.
   */
  measureTurnedText(line: Element, from: number, to: number): readonly Sides[] | undefined
}

/** What a range of the document covers of a textblock that stands at the position. */
export function findCoveredLines(
  textblock: Node,
  pos: number,
  range: CoveredRange,
  options: CoverOptions,
): readonly CoveredLine[] {
  if (!textblock.dom) return []
  // The text of a placeholder is selected as a whole, also where there is none.
  const isWhole = textblock.is('HolderParagraph')
  const from = isWhole ? Math.min(range.from, pos) : range.from
  const to = isWhole ? Math.max(range.to, pos + textblock.nodeSize - 1) : range.to
  const lastIndex = (new PmElement(textblock.dom).getData('line_count') ?? 0) - 1
  const covered: CoveredLine[] = []
  const lines = new PmElementTextIterator(textblock.dom)
  let index = 0
  for (let line = lines.next(); line; line = lines.next()) {
    const isLast = index++ === lastIndex
    const pmLine = new PmElement(line)
    const start = pos + 1 + pmLine.getOffset()
    const end = start + pmLine.getSize()
    if (start >= to && !isWhole) break
    // A range that begins between two lines begins in the second one.
    if (end < from || (end === from && !isLast)) continue
    const part = { from: from - start, to: to - start }
    for (const sides of measureSides(pmLine, part, isLast, options)) {
      covered.push({ line, rect: { ...sides, top: 0, bottom: pmLine.getContentHeight() } })
    }
  }
  return covered
}

/** The range counts from the line's start. */
function measureSides(
  line: PmElement,
  { from, to }: CoveredRange,
  isLast: boolean,
  { extendLineEnd, measureCaret, measureTurnedText }: CoverOptions,
): readonly Sides[] {
  const last = line.lastChild() as HTMLElement | undefined
  if (!last) return [{ left: 0, right: 0 }]
  const size = line.getSize()
  const turned = measureTurnedText(line.dom, Math.max(from, 0), Math.min(to, size))
  if (turned) return turned
  const left = from <= 0 ? findContentStart(line) : measureCaret(line.dom, from)
  if (size > to) return [{ left, right: measureCaret(line.dom, to) }]
  const goesOn = (isLast && size < to) || new PmElement(last).getNodeType()?.is('HardBreak')
  const extra = extendLineEnd && goesOn ? lineEndWidth : 0
  return [{ left, right: last.offsetLeft + last.offsetWidth + extra }]
}

function findContentStart(line: PmElement): number {
  const [start = 0] = line.getData('inline_content_range') ?? []
  const [lineStart = 0] = line.getData('line_content_range') ?? []
  return start - lineStart
}
