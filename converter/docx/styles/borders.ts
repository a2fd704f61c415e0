import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { wholeNumber } from '../property-values.ts'
import type { Palette } from './palette.ts'

export interface Border {
  /** px; 0 draws nothing */
  readonly width: number
  /** px of `width` that the file doesn't have: lines are drawn whole */
  readonly excess?: number
  readonly style: 'solid' | 'dashed' | 'dotted' | 'double'
  readonly color: string
}

/** The lines around a cell */
export interface CellBorders {
  top?: Border
  bottom?: Border
  left?: Border
  right?: Border
}

export const noBorder: Border = { width: 0, style: 'solid', color: '#000000' }

/** Files have the widths of lines in eighths of a point, such as these two. */
const [usualWidth, thinnest] = [4, 2]
const eighthsPerPx = 6
/** px that a single line is wide at most. Two with a gap between them take up to three times as much. */
export const thickest = 20

/** Whether the kind of a line (`w:val`) takes an inherited one away. */
export const isNoLine = (kind: string): boolean => kind === 'nil' || kind === 'none'

export function readBorder(
  parent: XmlElement | undefined,
  name: string,
  palette: Palette,
): Border | undefined {
  const element = childElement(parent, name)
  const kind = element?.attributes['w:val']
  if (!element || !kind) return undefined
  if (isNoLine(kind)) return noBorder
  const color = palette.color(element, 'w:color')
  const eighths = Math.max(wholeNumber(element.attributes['w:sz']) ?? usualWidth, thinnest)
  const width = Math.min(eighths / eighthsPerPx, thickest)
  const whole = Math.max(1, Math.round(width))
  return {
    width: whole,
    excess: whole - width,
    style: lineStyle(kind),
    ...severalLines(kind, width),
    color: color === undefined || color === 'auto' ? '#000000' : color,
  }
}

/** Two lines and the gap between them need three pixels to be seen as such. */
function severalLines(kind: string, width: number): Partial<Border> {
  if (/double|triple/i.test(kind))
    return { width: Math.max(3, Math.round(width * 3)), excess: 0, style: 'double' }
  // The file's width is that of the gap between a thin line and a thick one. They are drawn as two lines of 1 px around it.
  if (/(thinThick|thickThin)\w*LargeGap/i.test(kind))
    return { width: Math.max(3, Math.round(width) + 2), excess: 0, style: 'double' }
  return {}
}

function lineStyle(kind: string): Border['style'] {
  if (/dot/i.test(kind) && !/dash/i.test(kind)) return 'dotted'
  return /dash/i.test(kind) ? 'dashed' : 'solid'
}
