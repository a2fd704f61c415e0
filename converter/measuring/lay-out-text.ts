import type { NodeJson } from '../document-json.ts'
import { engineSize } from '../fonts/line-height.ts'
import {
  lineStarts,
  textWidth,
  type UsualFont,
  widestWord as widestIn,
} from '../fonts/line-starts.ts'
import { markedSize } from '../fonts/size-mark.ts'

export interface UsualLook {
  readonly font: UsualFont
}

/** The engine's own. */
export const engineLook: UsualLook = { font: { family: 'Arial', size: engineSize } }

export interface DrawnLine {
  /** index among the paragraphs */
  readonly paragraph: number
  /** whole px */
  readonly height: number
  /** px of a line of its own; 0 for one of several */
  readonly width: number
}

export interface DrawnText {
  readonly lines: readonly DrawnLine[]
  /** px of all lines with the space above and below the paragraphs */
  readonly height: number
}

/** The lines of these paragraphs in a text of `width` px, which may be endless. */
export function layOutText(
  paragraphs: readonly NodeJson[],
  width: number,
  { font }: UsualLook = engineLook,
): DrawnText {
  const lines: DrawnLine[] = []
  let height = 0
  for (const [paragraph, { attrs = {}, content = [] }] of paragraphs.entries()) {
    const room = width - (Number(attrs.indentLeft) || 0) - (Number(attrs.indentRight) || 0)
    const count = lineStarts(content, room, font).length + 1
    const size = content.reduce((most, { marks }) => Math.max(most, markedSize(marks) ?? 0), 0)
    const px = (size || font.size) / 0.75
    const drawn = Math.round(1.2 * (Number(attrs.lineHeight) || 1) * px)
    const whole = count === 1 ? content.reduce((sum, node) => sum + textWidth(node, font), 0) : 0
    for (let line = 0; line < count; line++) lines.push({ paragraph, height: drawn, width: whole })
    height += count * drawn + (Number(attrs.paddingTop) || 0) + (Number(attrs.paddingBottom) || 0)
  }
  return { lines, height }
}

/** px of the widest piece in which no line may end */
export const widestWord = (
  paragraphs: readonly NodeJson[],
  { font }: UsualLook = engineLook,
): number =>
  paragraphs.reduce((widest, { content = [] }) => Math.max(widest, widestIn(content, font)), 0)
