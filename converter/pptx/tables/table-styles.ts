import { readColor } from '../../drawing/color/read-color.ts'
import type { DrawingSource } from '../../drawing/drawing-source.ts'
import type { Fill, Line } from '../../drawing/figure.ts'
import { findFill, readFill } from '../../drawing/read-fill.ts'
import { readLine } from '../../drawing/read-line.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { readStyleFont, readThemeFill, readThemeLine } from '../../drawing/shape-style.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { type RunProperties, readRunProperties } from '../text/run-properties.ts'
import { findKnownStyle } from './known-table-styles.ts'

export type Side = 'left' | 'top' | 'right' | 'bottom'

/** What a style says of the cells in one part of a table. */
export interface RegionStyle {
  readonly run: RunProperties
  /** null for none; undefined where another part decides */
  readonly fill?: Fill | null
  /** null for none; missing where another part decides */
  readonly borders: Partial<Record<Side | 'insideH' | 'insideV', Line | null>>
}

/** Finds the style that a table names: among the file's own, else among those that every program has. */
export function findTableStyle(
  id: string | undefined,
  styles: XmlElement | undefined,
): XmlElement | undefined {
  if (!id) return undefined
  const own = childrenNamed(styles, 'a:tblStyle').find(({ attributes }) => {
    return attributes.styleId?.toUpperCase() === id.toUpperCase()
  })
  return own ?? findKnownStyle(id.toUpperCase())
}

/** Reads a part such as `a:wholeTbl` or `a:firstRow`. */
export function readRegion(
  style: XmlElement | undefined,
  name: string,
  source: DrawingSource,
): RegionStyle | undefined {
  const region = childElement(style, `a:${name}`)
  if (!region) return undefined
  const text = childElement(region, 'a:tcTxStyle')
  const color = readColor(text, source) ?? readColor(childElement(text, 'a:fontRef'), source)
  const font = readStyleFont(text, source)
  const cell = childElement(region, 'a:tcStyle')
  return {
    run: {
      ...(text?.attributes.b &&
        text.attributes.b !== 'def' && { bold: readFlag(text.attributes.b) }),
      ...(text?.attributes.i &&
        text.attributes.i !== 'def' && { italic: readFlag(text.attributes.i) }),
      ...(color && { color: color.color }),
      ...(font && { latin: font }),
      ...readRunProperties(childElement(text, 'a:font'), source),
    },
    fill: readStyledFill(cell, source),
    borders: readBorders(childElement(cell, 'a:tcBdr'), source),
  }
}

/** The fill of the table itself, which is seen through cells without one */
export function readTableFill(style: XmlElement | undefined, source: DrawingSource): Fill {
  return readStyledFill(childElement(style, 'a:tblBg'), source) ?? undefined
}

/** Reads the fill of `a:tcStyle` or `a:tblBg`. */
function readStyledFill(
  cell: XmlElement | undefined,
  source: DrawingSource,
): Fill | null | undefined {
  const own = findFill(childElement(cell, 'a:fill'))
  if (own) return readFill(own, source) ?? null
  const reference = childElement(cell, 'a:fillRef')
  return reference && (readThemeFill(reference, source) ?? null)
}

const sides = ['left', 'top', 'right', 'bottom', 'insideH', 'insideV'] as const

function readBorders(list: XmlElement | undefined, source: DrawingSource): RegionStyle['borders'] {
  const borders: RegionStyle['borders'] = {}
  for (const side of sides) {
    const border = childElement(list, `a:${side}`)
    const line = childElement(border, 'a:ln')
    if (line) borders[side] = readLine(line, source) ?? null
    else if (childElement(border, 'a:lnRef')) borders[side] = readThemeLine(border, source) ?? null
  }
  return borders
}
