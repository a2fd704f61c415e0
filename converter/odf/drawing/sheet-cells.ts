import type { XmlElement } from '../../xml/xml-element.ts'
import { readPt } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { overlay, type Properties } from '../properties.ts'
import { sideOf } from '../side-of.ts'
import type { FrameScale } from './frame-scale.ts'

/** at the sides of a cell among words */
const cellMargin = '2pt'
/** of letters */
const usualSize = '10pt'

/** pt */
const usualPadding = 1

/** The look of a cell on a slide, but for the scale of its letters: words in it may have sizes of their own. */
export function slideCellLook(
  cell: XmlElement,
  look: Properties,
  { across, down }: FrameScale,
): Properties {
  const padding = (side: string) => readPt(sideOf(look, 'fo:padding', side)) ?? usualPadding
  const ground = look.get('fo:background-color')
  return new Map([
    ['fo:text-align', usualSide(cell)],
    ['fo:font-size', usualSize],
    ...look,
    ...(ground === undefined ? [] : [['frame:background-color', ground] as const]),
    ...['left', 'right'].map(
      side => [`frame:padding-${side}`, `${padding(side) * across}pt`] as const,
    ),
    ...['top', 'bottom'].map(
      side => [`frame:padding-${side}`, `${padding(side) * down}pt`] as const,
    ),
  ])
}

const ofCell = /^fo:(?:border|padding|background)/

/** What the style of a cell says of the text in it. */
export function cellTextLook(cell: XmlElement, styles: OdfStyles): Properties {
  const look = styles.propertiesOf('table-cell', cell.attributes['table:style-name'] ?? 'Default')
  const usual: Properties = new Map([
    ['fo:text-align', usualSide(cell)],
    ['fo:font-size', usualSize],
    ['fo:margin-left', cellMargin],
    ['fo:margin-right', cellMargin],
  ])
  return overlay(usual, new Map([...look].filter(([name]) => !ofCell.test(name))))
}

/** Numbers stand at the right by themselves. */
const usualSide = ({ attributes }: XmlElement) =>
  (attributes['office:value-type'] ?? 'string') === 'string' ? 'start' : 'end'
