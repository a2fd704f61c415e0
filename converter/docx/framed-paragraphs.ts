import { mapValues } from 'es-toolkit'
import { cellPadding, markerIndent } from '#common/text/engine-measures.ts'
import type { DrawingConfig } from '#office/drawing/geometry/drawing-config.ts'
import type { AttrsJson, NodeJson } from '../document-json.ts'
import { configOf } from '../node-attrs.ts'
import { round } from '../round.ts'
import type { CellBorders } from './styles/borders.ts'
import type { ParagraphBorder, ParagraphBorders } from './styles/paragraph-properties.ts'
import type { TabStop } from './styles/tab-stops.ts'
import type { LinesAndGaps } from './styles/unequal-lines.ts'
import { edgeAttrs } from './tables/cell-edges.ts'
import type { ReadParagraph, WordsAcross } from './text/paragraph-builder.ts'

/** Paragraphs with the same lines around them, which only a table can draw. Lengths are px. */
export interface ParagraphFrame {
  /** equal for paragraphs that stand in one frame */
  readonly key: string
  readonly left: number
  readonly right: number
  /** how far the frame stands off the text at each side; without a line there, the others end with the text */
  readonly distances: { readonly left: number; readonly right: number }
  readonly borders: ParagraphBorders
}

/** Undefined for a paragraph without lines around it. */
export function frameOf({ parts, properties }: ReadParagraph): ParagraphFrame | undefined {
  const { borders } = properties
  const attrs = parts[0]?.attrs
  if (!attrs || !borders) return undefined
  if (!Object.values(borders).some(border => border?.width)) return undefined
  const listed = attrs.listId === undefined ? 0 : markerIndent * (Number(attrs.listLevel) + 1)
  const hanging = Math.min(0, properties.firstLine ?? 0)
  const [before, after] = properties.rightToLeft ? [0, hanging] : [hanging, 0]
  const left = round(Number(attrs.indentLeft ?? 0) + listed + before)
  const right = round(Number(attrs.indentRight ?? 0) + after)
  const distanceOf = (border: ParagraphBorder | undefined) =>
    border?.width ? Math.max(cellPadding, border.space) : 0
  const distances = { left: distanceOf(borders.left), right: distanceOf(borders.right) }
  const key = JSON.stringify([left, right, borders])
  return { key, left, right, distances, borders }
}

/** px by which a place in a frame differs from what it is in the text around that */
const shiftInside = ({ left, distances }: ParagraphFrame): number =>
  distances.left - cellPadding - left

/** A part of the paragraph as it stands in its frame, which has taken over the distance from the margins. */
export function insideFrame(
  paragraph: ReadParagraph,
  part: NodeJson,
  frame: ParagraphFrame,
): ReadParagraph {
  const { right, distances } = frame
  const shift = shiftInside(frame)
  const { indentLeft = 0, indentFirst = 0, indentRight = 0, tabStops, ...others } = part.attrs ?? {}
  const attrs: AttrsJson<'paragraph'> = { ...others }
  attrs.indentRight = round(Number(indentRight) - right + distances.right - cellPadding)
  attrs.indentLeft = round(Number(indentLeft) + shift)
  attrs.indentFirst = round(Number(indentFirst) + shift)
  if (tabStops) {
    const stops = tabStops as readonly TabStop[]
    attrs.tabStops = stops.map(stop => ({ ...stop, pos: round(stop.pos + shift) }))
  }
  const properties = { ...paragraph.properties, borders: undefined }
  return {
    ...paragraph,
    parts: [
      { ...part, attrs, ...(part.content && { content: moveDrawings(part.content, shift) }) },
    ],
    above: [],
    below: [],
    breaksPage: false,
    endsInBreak: false,
    properties,
  }
}

/** Drawings that leave a frame count from where the text around it begins. */
export const moveOutside = (drawings: readonly NodeJson[], frame: ParagraphFrame): NodeJson[] =>
  moveDrawings(drawings, -shiftInside(frame))

/** Drawings over the text count from where the frame's own text begins by now. */
function moveDrawings(content: readonly NodeJson[], shift: number): NodeJson[] {
  return content.map(node => {
    const config = configOf(node)
    if (config?.alignment !== 'over') return node
    const { left = 0, obstacle } = config
    const moved: DrawingConfig = {
      ...config,
      left: round(left + shift),
      ...(obstacle && {
        obstacle: { ...obstacle, left: obstacle.left + shift, right: obstacle.right + shift },
      }),
    }
    return { ...node, attrs: { ...node.attrs, config: moved } }
  })
}

/** px. One that has no room for it reaches beyond both sides. */
const leastWidth = 30

/**
 * `width` is that of the lines around the frame, and `words` where its words are, if that is known. Pages end between rows, so
 * each paragraph has one.
 */
export function frameNode(
  frame: ParagraphFrame,
  paragraphs: NodeJson[],
  width: number,
  words?: WordsAcross,
): NodeJson {
  const { left, right, distances, borders } = frame
  // A cell's text begins behind its left line, but ends where it would without the right one.
  const reach = distances.left + (borders.left?.width ?? 0)
  const inner = width - left - right + reach + distances.right
  const lacking = Math.max(0, leastWidth - inner)
  const rows = paragraphs.map((paragraph, index): NodeJson => {
    const edges = {
      left: borders.left,
      top: index === 0 ? borders.top : undefined,
      right: borders.right,
      bottom: index === paragraphs.length - 1 ? borders.bottom : borders.between,
    }
    const { backgroundColor, ...others } = paragraph.attrs ?? {}
    const innerLines = innerLinesOf(edges)
    const attrs: AttrsJson<'table_cell'> = {
      verticalAlign: 'top',
      ...edgeAttrs(edges),
      ...(innerLines && { innerLines }),
      backgroundColor,
    }
    // A ground of its own would cover the inner lines.
    const content = innerLines ? { ...paragraph, attrs: others } : paragraph
    const cell: NodeJson = { type: 'table_cell', attrs, content: [content] }
    // Rows grow with their text.
    return { type: 'table_row', attrs: { height: 1 }, content: [cell] }
  })
  const attrs: AttrsJson<'table'> = {
    colgroup: [{ width: round(inner + lacking) }],
    indent: round(left - reach - lacking / 2),
    ...(words && { wordsLeft: round(words.left), wordsRight: round(words.right) }),
  }
  return { type: 'table', attrs, content: rows }
}

function innerLinesOf(
  edges: ParagraphBorders,
): Partial<Record<keyof CellBorders, LinesAndGaps>> | undefined {
  const { left, top, right, bottom } = mapValues(edges, border => border?.inner)
  return left || top || right || bottom ? { left, top, right, bottom } : undefined
}
