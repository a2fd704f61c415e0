import type { NodeJson } from '../../document-json.ts'
import { uprightBox } from '../../drawing/box.ts'
import { placeDrawings } from '../../drawing/document/place-drawings.ts'
import { type DrawingSurroundings, nodesOf } from '../../drawing/placed-drawing.ts'
import { flowOf } from '../../drawing/text-flow.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource, Frame } from '../docx-source.ts'
import { flatParagraph } from '../flat-paragraph.ts'
import { extentOf } from '../lines/paragraph-extent.ts'
import { roomOfParagraph } from '../lines/text-room.ts'
import { propertyValue } from '../property-values.ts'
import type { CellTextStyle } from '../styles/paragraph-formats.ts'

/** Text that runs up or down its cell. Lengths are px. */
export interface TurnedText {
  /** clockwise */
  readonly deg: 90 | 270
  /** Its letters stand upright below each other, in columns from the right, and nothing is turned. */
  readonly inColumns: boolean
  /** of its lines */
  readonly length: number
  /** what all its lines have together */
  readonly depth: number
  readonly anchor: 't' | 'ctr' | 'b'
}

interface Direction {
  readonly deg: TurnedText['deg']
  /** what East Asian ones do */
  readonly letters: 'turned' | 'upright'
}

const directions: ReadonlyMap<string, Direction> = new Map([
  ['btLr', { deg: 270, letters: 'turned' }],
  ['lr', { deg: 270, letters: 'turned' }],
  ['tbRl', { deg: 90, letters: 'upright' }],
  ['tbRlV', { deg: 90, letters: 'upright' }],
  ['rl', { deg: 90, letters: 'upright' }],
  ['rlV', { deg: 90, letters: 'upright' }],
])

/**
 * Undefined for upright text. The lines run up or down the cell, which is `height` px high, and stand beside each other in
 * the frame's width. `isExact`: the cell doesn't get higher for its text.
 */
export function turnedTextOf(
  cell: XmlElement,
  properties: XmlElement | undefined,
  height: number,
  isExact: boolean,
  { width: depth, grid }: Frame,
  source: DocxSource,
): TurnedText | undefined {
  const turn = turnOf(properties, [cell])
  // Boxes have no boxes in their text.
  if (!turn || source.boxes.depth > 0) return undefined
  const paragraphs = elements(cell).filter(({ name }) => name === 'w:p')
  const extents = paragraphs.map(each => extentOf(each, source, grid?.lines))
  const hasRoom = paragraphs.every(each => roomOfParagraph(each, source, undefined).least <= height)
  const fits = hasRoom && extents.reduce((sum, { heightIn }) => sum + heightIn(height), 0) <= depth
  const longest = extents.reduce((most, { width }) => Math.max(most, width), 0)
  const length = isExact || fits ? height : Math.max(height, longest)
  const align = propertyValue(properties, 'w:vAlign')
  const anchor = align === 'center' ? 'ctr' : align === 'bottom' ? 'b' : 't'
  return { ...turn, length: Math.min(length, source.page.contentHeight), depth, anchor }
}

/** What the properties of a cell or section ask for, if all of its content can be shown so. */
export function turnOf(
  properties: XmlElement | undefined,
  content: readonly XmlElement[],
): Pick<TurnedText, 'deg' | 'inColumns'> | undefined {
  const direction = directions.get(propertyValue(properties, 'w:textDirection') ?? '')
  const flow = direction && flowOf(content, direction.letters)
  return flow && { deg: direction.deg, inColumns: flow === 'columns' }
}

/** The text of a page or cell as that of a box. */
export function makeTurnedContent(children: XmlElement['children']): XmlElement {
  return { name: 'w:txbxContent', attributes: {}, children }
}

/** The engine's cells have upright lines alone, so other text stands in a box of its own. */
export function turnedParagraph(
  cell: XmlElement,
  { deg, inColumns, length, depth, anchor }: TurnedText,
  surroundings: DrawingSurroundings,
): NodeJson {
  const text = {
    content: makeTurnedContent(cell.children),
    anchor,
    inColumns,
    insets: { left: 0, top: 0, right: 0, bottom: 0 },
  }
  const box = inColumns ? uprightBox(depth, length) : { ...uprightBox(length, depth), deg }
  const figure = { kind: 'shape', box, outline: { type: 'rect' }, fill: undefined, text } as const
  const drawings = placeDrawings([figure], box, undefined, surroundings)
  return { ...flatParagraph(), content: drawings.flatMap(nodesOf) }
}

/** Where a box that is shorter than its cell stands: where all of its lines do, or else at their beginning. */
export function turnedAlign(
  { deg }: TurnedText,
  cell: XmlElement,
  { paragraphs }: DocxSource,
  style: CellTextStyle | undefined,
): 'top' | 'middle' | 'bottom' {
  const aligns = childrenNamed(cell, 'w:p').map(
    each => paragraphs.propertiesOf(childElement(each, 'w:pPr'), style).align,
  )
  const [align] = new Set(aligns).size === 1 ? aligns : []
  if (align === 'center') return 'middle'
  return (align === 'end') === (deg === 90) ? 'bottom' : 'top'
}
