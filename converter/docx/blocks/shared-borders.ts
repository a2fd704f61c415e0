import { cellPadding, indentOfItem } from '#common/text/engine-measures.ts'
import type { DrawingConfig } from '#office/drawing/geometry/drawing-config.ts'
import type { AttrsJson, NodeJson } from '../../document-json.ts'
import { configOf } from '../../node-attrs.ts'
import { round } from '../../round.ts'
import type { ParagraphBorder, ParagraphBorders } from '../styles/paragraph-borders.ts'
import type { TabStop } from '../styles/tab-stops.ts'
import type { Margins } from '../tables/cell-margins.ts'
import type { ReadParagraph } from '../text/paragraph-builder.ts'

/** px between text and the lines above and below it, at least */
const lineDistance = 1

/** px. Narrower lines, such as that of a number in a small circle, have no room for borders at their sides. */
const narrowestSides = 50

/** The borders that neighbouring paragraphs have in common, which only a table can draw. Lengths are px. */
export interface SharedBorders {
  /** equal for paragraphs that stand between the same borders */
  readonly key: string
  /** indents at both sides, from where markers and hanging lines begin */
  readonly left: number
  readonly right: number
  /** between the text and the border at each side, 0 where there is none */
  readonly distances: Margins
  readonly lines: ParagraphBorders
}

/** Undefined for a paragraph without borders, or without room for them in lines of `width` px. */
export function bordersOf(
  { parts, properties }: ReadParagraph,
  width: number,
): SharedBorders | undefined {
  const { borders } = properties
  const attrs = parts[0]?.attrs
  if (!attrs || !borders) return undefined
  if (!Object.values(borders).some(border => border?.width)) return undefined
  if (width < narrowestSides && (borders.left?.width || borders.right?.width)) return undefined
  const listed = attrs.listId === undefined ? 0 : indentOfItem(Number(attrs.listLevel))
  const hanging = Math.min(0, properties.firstLine ?? 0)
  const [before, after] = properties.rightToLeft ? [0, hanging] : [hanging, 0]
  const left = round(Number(attrs.indentLeft ?? 0) + listed + before)
  const right = round(Number(attrs.indentRight ?? 0) + after)
  const distanceOf = (border: ParagraphBorder | undefined, least: number) =>
    border?.width ? Math.max(least, border.space) : 0
  const distances = {
    left: distanceOf(borders.left, cellPadding),
    top: distanceOf(borders.top, lineDistance),
    right: distanceOf(borders.right, cellPadding),
    bottom: distanceOf(borders.bottom, lineDistance),
  }
  const key = JSON.stringify([left, right, borders])
  return { key, left, right, distances, lines: borders }
}

/** px that the same place is further to the right between borders than in the text around them */
export const shiftInside = ({ left, distances }: SharedBorders): number =>
  distances.left - cellPadding - left

/** A part of the paragraph as it stands between its borders, whose table has taken over the distance from the margins. */
export function insideBorders(
  paragraph: ReadParagraph,
  part: NodeJson,
  borders: SharedBorders,
): ReadParagraph {
  const { right, distances } = borders
  const shift = shiftInside(borders)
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
