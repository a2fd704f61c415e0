import type { Point } from '#common/point.ts'
import type { NodeJson } from '../../document-json.ts'
import type { DrawnImages } from '../../images/image-names.ts'
import { round } from '../../round.ts'
import type { FigureText, Sides } from '../figure.ts'
import type { Columns } from '../text-columns.ts'
import { drawLongLines, drawParagraphs } from './draw-paragraphs.ts'

export interface ColumnsRoom {
  readonly width: number
  readonly height: number
  readonly padding: Sides
  /** where the columns stand in a wider room: "t" is the side at which reading begins */
  readonly anchor: FigureText['anchor']
  /** Columns end at the lower side, and the text goes on in the next one. */
  readonly wraps: boolean
  /** px by which the picture is larger than the room at each side, for text that runs out of it */
  readonly around?: Point
  /** for letters without a colour of their own */
  readonly color?: string
}

/** The engine writes lines only: text in columns becomes a picture, which the browser sets. */
export function drawColumns(
  paragraphs: readonly NodeJson[],
  columns: Columns,
  room: ColumnsRoom,
  images: DrawnImages,
): string {
  const { left, top, right, bottom } = room.padding
  const width = Math.max(1, round(room.width))
  const height = Math.max(1, round(room.height))
  const direction = columns.from === 'left' ? 'row' : 'row-reverse'
  const frame = `box-sizing:border-box;width:${width}px;height:${height}px;padding:${top}px ${right}px ${bottom}px ${left}px;display:flex;flex-direction:${direction};justify-content:${flexSides[room.anchor]}`
  const color = room.color ? `;color:${room.color}` : ''
  const flow = room.wraps ? 'overflow-wrap:break-word' : 'display:flex;flex-direction:column'
  const text = `${modeOfColumns(columns)}height:100%;${flow}${color}`
  const lines = room.wraps ? drawParagraphs(paragraphs) : drawLongLines(paragraphs)
  const { x, y } = room.around ?? { x: 0, y: 0 }
  const [across, down] = [width + 2 * x, height + 2 * y].map(round)
  return images.nameOfDrawing(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${across}" height="${down}" viewBox="${round(-x)} ${round(-y)} ${across} ${down}"><foreignObject width="${width}" height="${height}" overflow="visible"><div xmlns="http://www.w3.org/1999/xhtml" style="${frame}"><div style="${text}">${lines}</div></div></foreignObject></svg>`,
  )
}

/** What a flex box calls the side at which a text stands */
export const flexSides = { t: 'flex-start', ctr: 'center', b: 'flex-end' } as const

/** The styles that make an element's text run in columns. `letters` has the names that CSS has for them. */
export const modeOfColumns = ({ letters, from }: Columns): string =>
  `writing-mode:vertical-${from === 'left' ? 'lr' : 'rl'};text-orientation:${letters};`
