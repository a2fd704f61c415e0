import { localChild } from '../xml/local-name.ts'
import { makeElement } from '../xml/make-element.ts'
import { childElement, type XmlElement } from '../xml/xml-element.ts'
import { fullTurn, readBox, turnedBox } from './box.ts'
import type { DrawingSource } from './drawing-source.ts'
import type { Box, FigureText, Outline, Sides } from './figure.ts'
import { cameraTurn } from './figure-frame.ts'
import { readWarp } from './lettering/read-warp.ts'
import { readInset } from './read-inset.ts'
import { readDegrees, readFlag } from './read-values.ts'
import { textInsets } from './text-area.ts'
import { directionOf } from './text-flow.ts'
import { turnedInsets } from './text-turn.ts'

/** The text of a shape, and how it lies in it. Undefined for a shape that has no place for any. */
export function readFigureText(
  shape: XmlElement,
  box: Box,
  outline: Outline,
  { relationships }: DrawingSource,
): FigureText | undefined {
  // Slides that were copied into a text keep it apart from its shape.
  const apart = localChild(shape, 'txSp')
  const body = localChild(apart ?? shape, 'txBody')
  // A box that another one's text runs on into has no text of its own.
  const linked = localChild(shape, 'linkedTxbx') && makeElement('w:txbxContent')
  const content = body ?? childElement(localChild(shape, 'txbx'), 'w:txbxContent') ?? linked
  if (!content) return undefined
  const frame = localChild(body ?? shape, 'bodyPr')
  const properties = frame?.attributes
  const anchor = properties?.anchor
  // Where `rot` turns the text, the place that files give for it is that of the shape, and says nothing of the text.
  const isTurnedBack = readDegrees(properties?.rot) !== 0
  const place = isTurnedBack
    ? undefined
    : readBox(localChild(shape, 'txXfrm') ?? localChild(apart, 'xfrm'))
  const turn = place?.deg ?? (body && fullTurn(cameraTurn(frame)))
  // Text of slides is turned later, where it is drawn.
  const direction = body ? {} : directionOf(content, properties?.vert)
  const insets = {
    left: readInset(properties?.lIns, 'beside'),
    top: readInset(properties?.tIns, 'above'),
    right: readInset(properties?.rIns, 'beside'),
    bottom: readInset(properties?.bIns, 'above'),
  }
  return {
    content,
    anchor: anchor === 'b' ? 'b' : anchor && anchor !== 't' ? 'ctr' : 't',
    insets: turnedInsets(insets, direction.turn ?? 0),
    ...direction,
    isUpright: readFlag(properties?.upright),
    relationships,
    warp: readWarp(frame),
    ...(turn && { turn }),
    room: place && readRoom(place, box, outline),
  }
}

/** px by which two boxes differ that files mean to be the same */
const rounding = 0.01

/** The shapes of diagrams place their texts themselves. Some old files only repeat the shape's own box. */
function readRoom(text: Box, shape: Box, outline: Outline): Sides {
  const { left, top, width, height } = turnedBox(shape, text.deg)
  const room = {
    left: text.left - left,
    top: text.top - top,
    right: left + width - text.left - text.width,
    bottom: top + height - text.top - text.height,
  }
  const isWhole = Object.values(room).every(side => Math.abs(side) < rounding)
  return isWhole ? turnedInsets(textInsets(shape, outline), text.deg) : room
}
