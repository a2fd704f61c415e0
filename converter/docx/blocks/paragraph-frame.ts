import { cellPadding, markerIndent } from '#common/text/engine-measures.ts'
import type { DrawingConfig } from '#office/drawing/geometry/drawing-config.ts'
import type { AttrsJson, NodeJson } from '../../document-json.ts'
import { configOf } from '../../node-attrs.ts'
import { round } from '../../round.ts'
import type { ParagraphBorder, ParagraphBorders } from '../styles/paragraph-properties.ts'
import type { TabStop } from '../styles/tab-stops.ts'
import type { ReadParagraph } from '../text/paragraph-builder.ts'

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

/** px that places in a frame are further to the right than in the text around it */
export const shiftInside = ({ left, distances }: ParagraphFrame): number =>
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
  const content = part.content && shiftDrawings(part.content, shift)
  return {
    ...paragraph,
    parts: [{ ...part, attrs, ...(content && { content }) }],
    above: [],
    below: [],
    breaksPage: false,
    endsColumns: [],
    endsInBreak: false,
    properties,
  }
}

/** Moves drawings over the text, which count from its left edge, by `shift` px to the right. */
export function shiftDrawings(content: readonly NodeJson[], shift: number): NodeJson[] {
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
