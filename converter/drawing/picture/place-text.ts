import type { Point } from '#common/point.ts'
import type { Size } from '#common/size.ts'
import type { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import type { NodeJson } from '../../document-json.ts'
import { scaleText } from '../../fitting/scale-text.ts'
import { engineLook } from '../../measuring/usual-look.ts'
import { localChild } from '../../xml/local-name.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { fullTurn, isLying, turnedAbout } from '../box.ts'
import type { ColorSource } from '../color/read-color.ts'
import { readBodyText } from '../document/read-body-text.ts'
import type { Box, FigureText, ShapeFigure, Sides } from '../figure.ts'
import { readDegrees, readFlag } from '../read-values.ts'
import { type Columns, columnsOf } from '../text-columns.ts'
import { textTurnOf, turnedInsets } from '../text-turn.ts'
import { fitPlacedText } from './fit-placed-text.ts'

/** The words of a figure, and the room that they have in its shape. `size` and `padding` are those before `turn`. */
export interface PlacedText extends Pick<FigureText, 'anchor' | 'color'> {
  readonly paragraphs: readonly NodeJson[]
  /** px, in the coordinates of the figures */
  readonly center: Point
  /** px */
  readonly size: Size
  /** within that size */
  readonly padding: Sides
  /** clockwise, about the centre */
  readonly turn: number
  readonly columns: Columns | undefined
  /** Lines end at the room's side. */
  readonly wraps: boolean
  /** The widest line stands in the middle, and the others are aligned by it. */
  readonly isInMiddle: boolean
  /** Text that runs out of the room is cut off. */
  readonly isCut: boolean
}

export function placeText(
  { box, text }: ShapeFigure,
  shape: DrawingGeometryInfo,
  source: ColorSource,
): PlacedText | undefined {
  if (!text || !('children' in text.content)) return undefined
  const body = text.content
  const paragraphs = scaleText(readBodyText(body, source), text.scale ?? 1, engineLook)
  if (!paragraphs.some(({ content }) => content?.length)) return undefined
  const properties = localChild(body, 'bodyPr')
  const settings = properties?.attributes ?? {}
  const growsWithText = localChild(properties, 'spAutoFit') !== undefined
  const ownTurn = text.turn ?? fullTurn(textTurnOf(settings.vert) + readDegrees(settings.rot))
  const shapeTurn = fullTurn(box.deg + (box.flipV ? 180 : 0))

  const { l, t, w, h } = shape.getTextRect()
  // Mirrored both ways it is merely turned.
  const start = box.flipH === box.flipV ? l : box.width - l - w
  const isTurned = isLying(fullTurn(ownTurn + (text.isUpright ? shapeTurn : 0)))
  // A shape that grows with its text has room for all of it, though maybe not in our fonts.
  const isCut = !growsWithText && hidesExcess(settings)
  const room: TextRoom = {
    center: placeIn(box, shapeTurn, { x: start + w / 2, y: t + h / 2 }),
    size: isTurned ? { width: h, height: w } : { width: w, height: h },
    padding: turnedInsets(text.insets, ownTurn),
  }
  // What is cut off is seen up to the sides of the shape, from which the text of a diamond keeps away.
  const around = { left: start, top: t, right: box.width - start - w, bottom: box.height - t - h }
  const isWithin = Math.min(...Object.values(around)) > -0.01
  const isSeenFurther = isCut && isWithin && ownTurn === 0 && !text.isUpright
  const placed: PlacedText = {
    paragraphs,
    anchor: text.anchor,
    color: text.color,
    ...withSpace(isSeenFurther ? widen(room, box, around) : room),
    turn: fullTurn(ownTurn + (text.isUpright ? 0 : shapeTurn)),
    columns: columnsOf(settings, box),
    wraps: settings.wrap !== 'none',
    isInMiddle: readFlag(settings.anchorCtr) && settings.wrap !== 'none',
    isCut,
  }
  return fitPlacedText(placed, growsWithText ? 'fits' : 'unsaid')
}

type TextRoom = Pick<PlacedText, 'center' | 'size' | 'padding'>

/** The same room as a part of its shape's box, whose sides are `around` it. */
function widen({ padding }: TextRoom, box: Box, around: Sides): TextRoom {
  const { left, top, width, height } = box
  return {
    center: { x: left + width / 2, y: top + height / 2 },
    size: { width, height },
    padding: {
      left: padding.left + around.left,
      top: padding.top + around.top,
      right: padding.right + around.right,
      bottom: padding.bottom + around.bottom,
    },
  }
}

/** Insets that have no room themselves end between the sides, where the text stands then. */
function withSpace({ center, size, padding }: TextRoom): TextRoom {
  const { left, top, right, bottom } = padding
  const across = Math.min(1, size.width / Math.max(1, left + right))
  const down = Math.min(1, size.height / Math.max(1, top + bottom))
  return {
    center,
    size,
    padding: { left: left * across, top: top * down, right: right * across, bottom: bottom * down },
  }
}

const hidesExcess = ({
  vertOverflow = 'overflow',
  horzOverflow = 'overflow',
}: XmlElement['attributes']): boolean => vertOverflow !== 'overflow' || horzOverflow !== 'overflow'

/** Where a point of a turned box is seen. `x` and `y` count from the corner of the box before it was turned. */
function placeIn({ left, top, width, height }: Box, deg: number, { x, y }: Point): Point {
  const [across, down] = [width / 2, height / 2]
  return turnedAbout({ x: left + across, y: top + down }, { x: x - across, y: y - down }, deg)
}
