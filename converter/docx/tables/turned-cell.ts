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
import type { CellTextStyle } from '../styles/paragraph-formats.ts'
import type { GridCell } from './table-grid.ts'
import { type TextDirection, textDirectionOf } from './text-direction.ts'

/** Text that runs up or down its cell. Lengths are px. */
export interface TurnedText {
  readonly deg: TextDirection['deg']
  /** Its letters stand upright below each other, in columns from the right, and nothing is turned. */
  readonly inColumns: boolean
  /** of its lines */
  readonly length: number
  /** what all its lines have together */
  readonly depth: number
  readonly anchor: 't' | 'ctr' | 'b'
}

const anchors = { top: 't', middle: 'ctr', bottom: 'b' } as const

/**
 * Undefined for upright text. The lines run up or down the cell, which is `height` px high, and stand beside each other in
 * the frame's width, as `align` says. `isExact`: the cell doesn't get higher for its text.
 */
export function turnedTextOf(
  { element: cell, properties }: GridCell,
  align: keyof typeof anchors,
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
  const most = source.page.contentHeight
  return { ...turn, length: Math.min(length, most), depth, anchor: anchors[align] }
}

/** What the properties of a cell or section ask for, if all of its content can be shown so. */
export function turnOf(
  properties: XmlElement | undefined,
  content: readonly XmlElement[],
): Pick<TurnedText, 'deg' | 'inColumns'> | undefined {
  const direction = textDirectionOf(properties)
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
