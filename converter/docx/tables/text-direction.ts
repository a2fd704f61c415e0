import type { XmlElement } from '../../xml/xml-element.ts'
import { propertyValue } from '../property-values.ts'

/** How lines run that don't lead from side to side. */
export interface TextDirection {
  /** clockwise */
  readonly deg: 90 | 270
  /** what East Asian ones do */
  readonly letters: 'turned' | 'upright'
}

/** Files also name the usual direction ("lrTb", "tb"), which isn't among these. */
const directions: ReadonlyMap<string, TextDirection> = new Map([
  ['btLr', { deg: 270, letters: 'turned' }],
  ['lr', { deg: 270, letters: 'turned' }],
  ['tbRl', { deg: 90, letters: 'upright' }],
  ['tbRlV', { deg: 90, letters: 'upright' }],
  ['rl', { deg: 90, letters: 'upright' }],
  ['rlV', { deg: 90, letters: 'upright' }],
])

/** What the properties of a cell or section say; undefined for lines from side to side. */
export const textDirectionOf = (properties: XmlElement | undefined): TextDirection | undefined =>
  directions.get(propertyValue(properties, 'w:textDirection') ?? '')
