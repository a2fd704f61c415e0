import { clamp, sum } from 'es-toolkit'
import { pxFromPt } from '#common/css-units.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { defined, wholeNumber } from '../property-values.ts'
import { type Border, readBorder } from './borders.ts'
import type { Palette } from './palette.ts'
import { type LinesAndGaps, readUnequalLines } from './unequal-lines.ts'

export interface ParagraphBorders {
  readonly top?: ParagraphBorder
  readonly bottom?: ParagraphBorder
  readonly left?: ParagraphBorder
  readonly right?: ParagraphBorder
  /** where the next paragraph has the same borders */
  readonly between?: ParagraphBorder
}

export interface ParagraphBorder extends Border {
  /** px between the line and the text */
  readonly space: number
  /** in that space, px of the gaps and lines that belong to the border, too, from the outside in */
  readonly inner?: LinesAndGaps
}

/** pt between a line and the text; word processors write up to 31 */
const farthestLine = 100

/** Reads the lines around a paragraph (`w:pBdr`). */
export function readBorders(element: XmlElement, palette: Palette): ParagraphBorders {
  const line = (name: string): ParagraphBorder | undefined => {
    const border = readBorder(element, `w:${name}`, palette)
    const points = wholeNumber(childElement(element, `w:${name}`)?.attributes['w:space']) ?? 0
    return border && { ...border, space: Math.round(pxFromPt(clamp(points, 0, farthestLine))) }
  }
  const side = (name: string) => {
    const border = line(name)
    return border && withInnerLines(border, readUnequalLines(element, name))
  }
  return defined({
    top: side('top'),
    bottom: side('bottom'),
    left: side('left') ?? side('start'),
    right: side('right') ?? side('end'),
    // Unequal lines go by which of them is outside, and between paragraphs none is.
    between: line('between'),
  })
}

function withInnerLines(border: ParagraphBorder, lines: LinesAndGaps | undefined): ParagraphBorder {
  // Those far apart are drawn as two equal ones.
  if (!lines || border.style !== 'solid') return border
  const [width, ...inner] = lines.map(length => Math.max(Math.round(length), 1))
  return { ...border, width: width!, excess: 0, space: border.space + sum(inner), inner }
}
