import type { NodeJson } from '../../document-json.ts'
import { placeDrawings } from '../../drawing/document/place-drawings.ts'
import { type DrawingSurroundings, nodesOf } from '../../drawing/placed-drawing.ts'
import { eastAsianLetters } from '../../fonts/east-asian-letters.ts'
import { elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { flatParagraph } from '../flat-paragraph.ts'
import { propertyValue } from '../property-values.ts'
import { extentOf } from '../text/text-frames.ts'

/** Text that runs up or down its cell. Lengths are px. */
export interface TurnedText {
  /** clockwise */
  readonly deg: 90 | 270
  /** of its lines */
  readonly length: number
  /** what all its lines have together */
  readonly depth: number
  readonly anchor: 't' | 'ctr' | 'b'
}

const directions: ReadonlyMap<string, TurnedText['deg']> = new Map([
  ['btLr', 270],
  ['lr', 270],
  ['tbRl', 90],
  ['tbRlV', 90],
  ['rl', 90],
  ['rlV', 90],
])

const withoutRoom = /^(?:w:tbl|w:drawing|w:pict|w:object)$/

/** Undefined for upright text. `height` is that of the cell's rows, `depth` the room between its sides. */
export function turnedTextOf(
  cell: XmlElement,
  properties: XmlElement | undefined,
  height: number,
  isExact: boolean,
  depth: number,
  source: DocxSource,
): TurnedText | undefined {
  const deg = turnOf(properties, [cell])
  // Boxes have no boxes in their text.
  if (!deg || source.boxes.depth > 0) return undefined
  const extents = elements(cell)
    .filter(({ name }) => name === 'w:p')
    .map(paragraph => extentOf(paragraph, source))
  const fits = extents.reduce((sum, { heightIn }) => sum + heightIn(height), 0) <= depth
  const longest = extents.reduce((most, { width }) => Math.max(most, width), 0)
  const length = isExact || fits ? height : Math.max(height, longest)
  const align = propertyValue(properties, 'w:vAlign')
  const anchor = align === 'center' ? 'ctr' : align === 'bottom' ? 'b' : 't'
  return { deg, length: Math.min(length, source.page.contentHeight), depth, anchor }
}

/** What the properties of a cell or section ask for, if all of its content can be turned. */
export function turnOf(
  properties: XmlElement | undefined,
  content: readonly XmlElement[],
): TurnedText['deg'] | undefined {
  const deg = directions.get(propertyValue(properties, 'w:textDirection') ?? '')
  return deg && content.every(element => canTurn(element, deg)) ? deg : undefined
}

/** East Asian letters stand upright below each other, as they do in a narrow cell. */
function canTurn(element: XmlElement, deg: TurnedText['deg']): boolean {
  return elements(element).every(child => {
    if (withoutRoom.test(child.name)) return false
    if (child.name === 'w:t') return deg === 270 || !eastAsianLetters.test(ownText(child))
    return canTurn(child, deg)
  })
}

/** The engine's cells have upright text alone, so turned text stands in a box of its own. */
export function turnedParagraph(
  cell: XmlElement,
  { deg, length, depth, anchor }: TurnedText,
  surroundings: DrawingSurroundings,
): NodeJson {
  const text = {
    content: { ...cell, name: 'w:txbxContent' },
    anchor,
    insets: { left: 0, top: 0, right: 0, bottom: 0 },
  }
  const size = { width: length, height: depth }
  const box = { left: 0, top: 0, ...size, deg, flipH: false, flipV: false }
  const figure = { kind: 'shape', box, outline: { type: 'rect' }, fill: undefined, text } as const
  const drawings = placeDrawings([figure], box, undefined, surroundings)
  return { ...flatParagraph(), content: drawings.flatMap(nodesOf) }
}

/** Where a box that is shorter than its cell stands: at the beginning of its lines. */
export function turnedAlign({ deg }: TurnedText): 'top' | 'bottom' {
  return deg === 90 ? 'top' : 'bottom'
}
