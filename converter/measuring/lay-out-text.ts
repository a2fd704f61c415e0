import { singleLineHeight } from '#common/text/engine-measures.ts'
import { findLineEnd, measureFrom } from '#common/text/lines/ending-spaces.ts'
import type { InlineItem } from '#common/text/lines/inline-items.ts'
import type { LineResult } from '#common/text/lines/line-results.ts'
import { paragraphRules } from '#common/text/lines/paragraph-rules.ts'
import { TextLineBreaker } from '#common/text/lines/text-line-breaker.ts'
import { canvasMeasures } from '#common/text/measuring/canvas-measures.ts'
import type { NodeJson } from '../document-json.ts'
import { lineBoxOf } from '../node-attrs.ts'
import { breakLines } from './break-lines.ts'
import { itemsOf, type PlacedItem } from './inline-items.ts'
import { ListMarkers } from './list-markers.ts'
import { measuredScripts } from './measured-scripts.ts'
import {
  engineFamilies,
  engineFontSize,
  engineLook,
  type LineLook,
  type UsualLook,
} from './usual-look.ts'

/** A line as the engine draws it; lengths are px. */
export interface DrawnLine {
  /** index among the paragraphs */
  readonly paragraph: number
  /** Where the line begins: index in the paragraph's content, and UTF-16 units before it in that node's text. */
  readonly node: number
  readonly offset: number
  /** px, as exact as a line box says it, or else whole */
  readonly height: number
  /** of what is seen in it, a list's marker included; spaces that hang over its end aren't */
  readonly width: number
}

export interface DrawnText {
  readonly lines: readonly DrawnLine[]
  /** px of all lines with the space above and below the paragraphs */
  readonly height: number
}

/** The lines that the engine draws of these paragraphs in a text of `width` px, which may be endless. */
export function layOutText(
  paragraphs: readonly NodeJson[],
  width: number,
  usual: UsualLook = engineLook,
): DrawnText {
  const markers = new ListMarkers(usual.lists)
  const lines: DrawnLine[] = []
  let height = 0
  for (const [paragraph, node] of paragraphs.entries()) {
    const look = lookOf(node, usual)
    const items = itemsOf(node, look)
    const lineLook = lineLookOf(node, look)
    const marker = markers.next(node, lineLook)
    const results = breakLines(node, items, { width, marker, ...lineLook })
    const underlined = underlinedAmong(items)
    for (const { line, start } of withPlaces(results, items)) {
      const drawn = lineLook.lineBox ? line.metrics.height : Math.round(line.metrics.height)
      lines.push({ paragraph, ...start, height: drawn, width: seenWidth(line, underlined) })
      height += drawn
    }
    height += Number(node.attrs?.paddingTop ?? look.before ?? 0)
    height += Number(node.attrs?.paddingBottom ?? look.after ?? 0)
  }
  return { lines, height }
}

/** px of the widest piece in which no line may end */
export function widestWord(paragraphs: readonly NodeJson[], usual: UsualLook = engineLook): number {
  let widest = 0
  for (const node of paragraphs) {
    const placed = itemsOf(node, lookOf(node, usual))
    const items = placed.map(({ item }) => item)
    const breaker = TextLineBreaker.create(items, {
      ...paragraphRules,
      overflowWrapType: 'normal',
      measures: canvasMeasures,
      scripts: measuredScripts.rules,
      defaultStyle: { fontSize: engineFontSize, fontFamily: engineFamilies() },
    })
    const underlined = underlinedAmong(placed)
    for (const line of breaker.breakLines(0)) widest = Math.max(widest, seenWidth(line, underlined))
  }
  return widest
}

/** Of a paragraph, which may be a heading. */
export const lookOf = ({ attrs }: NodeJson, usual: UsualLook): UsualLook =>
  (attrs?.headingId ? usual.headings?.[Number(attrs.headingLevel ?? 0)] : undefined) ?? usual

/** A line height that the paragraph names itself counts over every box. */
function lineLookOf(node: NodeJson, look: UsualLook): LineLook {
  const { attrs } = node
  const box = lineBoxOf(node) ?? look.lineBox
  return {
    lineBox: attrs?.lineHeight === undefined ? box : undefined,
    lineHeight: singleLineHeight * Number(attrs?.lineHeight ?? 1),
  }
}

/** Each line with where it begins in the paragraph's content. */
function withPlaces(lines: readonly LineResult[], items: readonly PlacedItem[]) {
  let at = 0
  let from = 0
  return lines.map(line => {
    const lengthAt = () => {
      const item = items[at]?.item
      return item?.type === 'text' ? item.text.length : 1
    }
    while (at < items.length && from + lengthAt() <= line.from) {
      from += lengthAt()
      at++
    }
    const last = items.at(-1)
    const { node, offset } = items[at] ?? { node: (last?.node ?? -1) + 1, offset: 0 }
    return { line, start: { node, offset: items[at] ? offset + line.from - from : 0 } }
  })
}

const underlinedAmong = (placed: readonly PlacedItem[]): ReadonlySet<InlineItem> =>
  new Set(placed.flatMap(({ item, isUnderlined }) => (isUnderlined ? item : [])))

function seenWidth({ inlines, metrics }: LineResult, underlined: ReadonlySet<InlineItem>): number {
  const { hanging } = findLineEnd(
    inlines.toReversed(),
    inline => inline,
    ({ item }) => underlined.has(item),
  )
  return hanging.reduce(
    (width, { inline, from }) => width - measureFrom(inline, from, canvasMeasures),
    metrics.width,
  )
}
