import type { XmlElement } from '../xml/xml-element.ts'
import { boxAround, type EquationBox, type Stroke } from './equation-box.ts'
import { hasOn } from './part-properties.ts'

/** A line between two corners, in terms of the frame's width and height. */
type Line = readonly [property: string, left: number, top: number, right: number, bottom: number]

/** They are there unless their property is on. */
const sides: readonly Line[] = [
  ['m:hideTop', 0, 0, 1, 0],
  ['m:hideBot', 0, 1, 1, 1],
  ['m:hideLeft', 0, 0, 0, 1],
  ['m:hideRight', 1, 0, 1, 1],
]
const strikes: readonly Line[] = [
  ['m:strikeH', 0, 0.5, 1, 0.5],
  ['m:strikeV', 0.5, 0, 0.5, 1],
  ['m:strikeBLTR', 0, 1, 1, 0],
  ['m:strikeTLBR', 0, 0, 1, 1],
]

/** Between a frame and what is in it, in terms of the text's size */
const insideFrame = 0.12

/** What stands in a frame (`m:borderBox`), or is struck out. */
export function framedBox(frame: XmlElement, inner: EquationBox, size: number): EquationBox {
  const room = insideFrame * size
  const width = inner.width + 2 * room
  const ascent = inner.ascent + room
  const descent = inner.descent + room
  const y = (share: number) => share * (ascent + descent) - ascent
  const lines = [
    ...sides.filter(([property]) => !hasOn(frame, property)),
    ...strikes.filter(([property]) => hasOn(frame, property)),
  ]
  const strokes = lines.map(([, left, top, right, bottom]): Stroke => {
    return {
      points: [
        [left * width, y(top)],
        [right * width, y(bottom)],
      ],
    }
  })
  return { ...boxAround([{ box: inner, x: room, y: 0 }], strokes), width, ascent, descent }
}
