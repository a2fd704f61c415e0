import type { Size } from '#common/size.ts'
import { fullTurn, turnedBox } from '../../drawing/box.ts'
import type { Box, FigureText, Outline, Sides } from '../../drawing/figure.ts'
import { readDegrees, readFlag, readInteger, readPx } from '../../drawing/read-values.ts'
import { textArea } from '../../drawing/text-area.ts'
import { type Columns, columnsOf } from '../../drawing/text-columns.ts'
import { textTurnOf, turnedInsets } from '../../drawing/text-turn.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** The attributes of `a:bodyPr`. */
export type TextSettings = XmlElement['attributes']

/** Where a text stands in its shape. All sizes are in px, as somebody sees them who turns with the text. */
export interface TextFrame {
  /** degrees by which the text is turned within its shape */
  readonly turn: number
  /** Its room is the shape's whole box, not the part inside the outline that other texts keep to. */
  readonly isApart: boolean
  /** which way the columns of vertical writing run, such as Japanese; undefined for text in horizontal lines */
  readonly columns?: Columns
  /** between the sides of its room and the text */
  readonly padding: Sides
  /** of its room, with the padding */
  readonly height: number
  /** of a line, as far as the outline has room for it */
  readonly lineWidth: number
  readonly room: ColumnRoom
}

/** The room of each newspaper column of a text, in px. Nearly all texts have a single one. */
export interface ColumnRoom {
  readonly width: number
  readonly height: number
  readonly count: number
  /** between two columns */
  readonly gap: number
  /** The first column is the one at the right. */
  readonly fromRight: boolean
}

export function readTextFrame(
  text: FigureText,
  settings: TextSettings,
  box: Box,
  outline: Outline | undefined,
): TextFrame {
  const columns = columnsOf(settings, box)
  const wanted = columns ? 0 : readTurn(settings, text.isUpright ? box.deg : 0)
  const isTurned = fullTurn(wanted + (text.turn ?? 0)) !== 0
  // A turned text stands upside down in a shape that is mirrored so, unless it has room of its own.
  const ownTurn = isTurned && box.flipV && !text.room ? fullTurn(wanted + 180) : wanted
  const turn = fullTurn(ownTurn + (text.turn ?? 0))
  const padding = turnedInsets(insetsOf(text), ownTurn)
  const isApart = isTurned || text.room !== undefined || columns !== undefined
  const outer = turnedBox(box, turn)
  const inner = outline && !turn ? textArea(box, outline) : outer
  // Several columns keep to the outline. A single one is fitted to the whole box, and only its lines keep to the outline.
  const area = readInteger(settings.numCol) > 1 ? inner : outer
  const room = roomOf(area, padding, columns ? {} : settings)
  const lineWidth = room.width - (area.width - inner.width)
  const { height } = isApart ? outer : inner
  return { turn, isApart, columns, padding, height, lineWidth, room }
}

const readTurn = ({ vert, rot }: TextSettings, shapeTurn: number): number =>
  fullTurn(textTurnOf(vert) + readDegrees(rot) - shapeTurn)

const insetsOf = ({ insets, room }: FigureText): Sides =>
  room
    ? {
        left: insets.left + room.left,
        top: insets.top + room.top,
        right: insets.right + room.right,
        bottom: insets.bottom + room.bottom,
      }
    : insets

/** No program writes more. */
const mostColumns = 16

function roomOf(
  area: Size,
  padding: Sides,
  { numCol = '1', spcCol, rtlCol, wrap }: TextSettings,
): ColumnRoom {
  const width = area.width - padding.left - padding.right
  const height = area.height - padding.top - padding.bottom
  const count = Math.min(mostColumns, Math.max(1, readInteger(numCol)))
  const gap = readPx(spcCol)
  const ofColumn = (width - gap * (count - 1)) / count
  return count === 1 || ofColumn <= 0 || wrap === 'none'
    ? { width, height, count: 1, gap: 0, fromRight: false }
    : { width: ofColumn, height, count, gap, fromRight: readFlag(rtlCol) }
}
