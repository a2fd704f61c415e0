import type { Theme } from '../../drawing/theme.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { propertyValue } from '../property-values.ts'
import type { Palette } from '../styles/palette.ts'
import {
  type ParagraphProperties,
  readParagraphProperties,
} from '../styles/paragraph-properties.ts'
import { type RunProperties, readRunProperties } from '../styles/run-properties.ts'
import { type Borders, readBorders } from './table-borders.ts'

export interface StylePart {
  readonly name: string
  readonly borders: Borders
  readonly background?: string
  readonly verticalAlign?: string
  /** what is said of the room in cells, the later the more it counts */
  readonly margins: readonly XmlElement[]
  readonly run: RunProperties
  readonly paragraph: ParagraphProperties
}

/** What a style says of a whole table, or of one part of it (`w:tblStylePr`). */
export function readPart(
  name: string,
  element: XmlElement,
  palette: Palette,
  theme: Theme,
): StylePart {
  const cell = childElement(element, 'w:tcPr')
  const shading = childElement(cell, 'w:shd')
  return {
    name,
    borders: readBorders(childElement(cell, 'w:tcBorders'), palette),
    background: shading && palette.shading(shading),
    verticalAlign: propertyValue(cell, 'w:vAlign'),
    margins: childrenNamed(cell, 'w:tcMar'),
    run: readRunProperties(childElement(element, 'w:rPr'), palette, theme),
    paragraph: readParagraphProperties(childElement(element, 'w:pPr'), palette),
  }
}
