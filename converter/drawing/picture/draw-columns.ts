import type { NodeJson } from '../../document-json.ts'
import type { DrawnImages } from '../../images/image-names.ts'
import { round } from '../../round.ts'
import type { Sides } from '../figure.ts'
import type { Columns } from '../text-columns.ts'
import { drawParagraphs } from './draw-paragraphs.ts'

export interface ColumnsRoom {
  readonly width: number
  readonly height: number
  readonly padding: Sides
  /** where they stand together, in the order in which they are read */
  readonly align: 'start' | 'center' | 'end'
  /** of letters that have none */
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
  const justify = room.align === 'center' ? 'center' : `flex-${room.align}`
  const direction = columns.from === 'left' ? 'row' : 'row-reverse'
  const frame = `box-sizing:border-box;width:${width}px;height:${height}px;padding:${top}px ${right}px ${bottom}px ${left}px;display:flex;flex-direction:${direction};justify-content:${justify}`
  const color = room.color ? `;color:${room.color}` : ''
  const text = `${modeOfColumns(columns)}height:100%;overflow-wrap:break-word${color}`
  const lines = drawParagraphs(paragraphs)
  return images.nameOfDrawing(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}"><foreignObject width="${width}" height="${height}"><div xmlns="http://www.w3.org/1999/xhtml" style="${frame}"><div style="${text}">${lines}</div></div></foreignObject></svg>`,
  )
}

/** As styles of what holds them. */
export const modeOfColumns = ({ letters, from }: Columns): string =>
  `writing-mode:vertical-${from === 'left' ? 'lr' : 'rl'};text-orientation:${letters};`
