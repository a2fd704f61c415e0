import { unitsFromShare } from '../drawing/units.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { option } from './option-numbers.ts'
import type { PaintSource } from './paint-source.ts'
import type { ShapeOptions } from './shape-options.ts'
import { readStoredColor } from './stored-color.ts'

/** The options that have the colour and opacity of one thing, and its colour where the shape says none */
interface StoredPaint {
  readonly color: number
  readonly opacity: number
  readonly missing: string
}

export const storedPaint = {
  fill: { color: option.fillColor, opacity: option.fillOpacity, missing: 'ffffff' },
  /** the last colour of a gradient */
  fillEnd: { color: option.fillBackColor, opacity: option.fillBackOpacity, missing: 'ffffff' },
  /** the colour behind a pattern */
  ground: { color: option.fillBackColor, opacity: option.fillOpacity, missing: 'ffffff' },
  line: { color: option.lineColor, opacity: option.lineOpacity, missing: '000000' },
} satisfies Record<string, StoredPaint>

export function colorElement(
  { color, opacity, missing }: StoredPaint,
  options: ShapeOptions,
  { colors }: PaintSource,
): XmlElement {
  const value = options.number(color)
  const val = (value !== undefined && readStoredColor(value, options, colors)) || missing
  return shownColor(val, options.fraction(opacity) ?? 1)
}

export function shownColor(val: string, opacity: number): XmlElement {
  const alpha = makeElement('a:alpha', { val: unitsFromShare(opacity) })
  return makeElement('a:srgbClr', { val }, opacity < 1 ? [alpha] : [])
}
