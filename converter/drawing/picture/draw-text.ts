import type { Point } from '#common/point.ts'
import type { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import { round } from '../../round.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { fullTurn, isLying } from '../box.ts'
import type { ColorSource } from '../color/read-color.ts'
import { readBodyText } from '../document/read-body-text.ts'
import type { Box, FigureText, ShapeFigure } from '../figure.ts'
import { localChild } from '../names.ts'
import { readDegrees } from '../read-values.ts'
import { textTurnOf, turnedInsets } from '../text-turn.ts'
import { drawParagraphs } from './draw-paragraphs.ts'

/** px, in the coordinates of the figures */
export interface DrawnArea {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

/**
 * The words of a figure, over its shape. Their place is told in shares of the picture, of which `area` is all:
 * however that is stretched, they stay with their shape and keep the form of their letters.
 */
export function drawText(
  { box, text }: ShapeFigure,
  shape: DrawingGeometryInfo,
  area: DrawnArea,
  source: ColorSource,
): string {
  if (!text || !('children' in text.content)) return ''
  const ownTurn = readOwnTurn(text, text.content)
  const shapeTurn = fullTurn(box.deg + (box.flipV ? 180 : 0))
  const turn = fullTurn(ownTurn + (text.isUpright ? 0 : shapeTurn))
  const isStraight = turn % 90 === 0

  const { l, t, w, h } = shape.getTextRect()
  // Mirrored both ways it is merely turned.
  const start = box.flipH === box.flipV ? l : box.width - l - w
  const center = placeIn(box, shapeTurn, { x: start + w / 2, y: t + h / 2 })
  const [centerX, centerY] = [center.x - area.left, center.y - area.top]
  const shareOf = (whole: number) => (px: number) => `${round((100 * px) / whole)}%`
  const across = shareOf(area.right - area.left)
  const down = shareOf(area.bottom - area.top)

  // Straight lines fill the room that there is. Browsers know such shares for no others.
  const [width, height] = isLying(isStraight ? shapeTurn : ownTurn) ? [h, w] : [w, h]
  const [wide, high] = isStraight ? [across, down] : [round, round]
  const words = { ...text, insets: turnedInsets(text.insets, ownTurn) }
  const page = drawPage(words, text.content, isStraight && turn % 180 === 90, source)
  const room = (left: string, top: string) =>
    `<foreignObject x="${left}" y="${top}" width="${wide(width)}" height="${high(height)}">${page}</foreignObject>`
  if (isStraight && turn < 180) return room(across(centerX - width / 2), down(centerY - height / 2))
  const spin = `rotate(${isStraight ? 180 : round(turn)})`
  const turned = room(`${wide(-width / 2)}`, `${high(-height / 2)}`)
  return `<svg x="${across(centerX)}" y="${down(centerY)}" overflow="visible"><g transform="${spin}">${turned}</g></svg>`
}

/** Where a point of a box is seen when that is turned; it counts from the unturned corner. */
function placeIn({ left, top, width, height }: Box, deg: number, point: Point): Point {
  const angle = (deg * Math.PI) / 180
  const [sin, cos] = [Math.sin(angle), Math.cos(angle)]
  const [x, y] = [point.x - width / 2, point.y - height / 2]
  return { x: left + width / 2 + x * cos - y * sin, y: top + height / 2 + x * sin + y * cos }
}

/** Clockwise, on from how the shape is turned. */
function readOwnTurn({ turn }: FigureText, body: XmlElement): number {
  const properties = localChild(body, 'bodyPr')?.attributes
  return turn ?? fullTurn(textTurnOf(properties?.vert) + readDegrees(properties?.rot))
}

/** Lines that follow each other from right to left are as good as turned, and know how long they may be. */
const turnedLines = 'writing-mode:vertical-rl;text-orientation:sideways;width:100%;'

function drawPage(
  { anchor, insets, color = '#000000' }: FigureText,
  body: XmlElement,
  isTurned: boolean,
  source: ColorSource,
): string {
  const { left, top, right, bottom } = insets
  const sides = isTurned ? [left, top, right, bottom] : [top, right, bottom, left]
  const padding = sides.map(side => `${round(side)}px`).join(' ')
  const justify = { t: 'flex-start', ctr: 'center', b: 'flex-end' }[anchor]
  const style = `${isTurned ? turnedLines : ''}box-sizing:border-box;height:100%;padding:${padding};display:flex;flex-direction:column;justify-content:${justify};font:11pt/1.2 sans-serif;color:${color}`
  return `<div xmlns="http://www.w3.org/1999/xhtml" style="${style}">${drawParagraphs(readBodyText(body, source))}</div>`
}
