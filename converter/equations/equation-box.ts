import { namedCssFont } from '#common/fonts/css-font.ts'
import { measuringContext } from '#common/measuring-context.ts'
import type { MarkJson } from '../document-json.ts'
import { hasMark } from '../has-mark.ts'

/** How a text of an equation is drawn. */
export interface EquationLook {
  readonly marks: readonly MarkJson[]
  readonly font: string
  /** px */
  readonly size: number
  /** px above its line */
  readonly raise?: number
}

/** A part of an equation, laid out around its baseline. Lengths are px; y runs down from there. */
export interface EquationBox {
  readonly width: number
  readonly ascent: number
  readonly descent: number
  readonly text?: string
  readonly look?: EquationLook
  readonly strokes?: readonly Stroke[]
  readonly parts?: readonly PlacedBox[]
}

export interface PlacedBox {
  readonly box: EquationBox
  readonly x: number
  readonly y: number
}

/** px from the beginning of a box's baseline, down and to the right */
export type Spot = readonly [x: number, y: number]

/** A line from its first point to each further one. A curve takes three of these at a time: two handles and an end. */
export interface Stroke {
  readonly points: readonly Spot[]
  readonly isCurved?: boolean
}

export const line = (...points: readonly Spot[]): Stroke => ({ points })

/** A line of text reaches this far up and down, in terms of its size. */
export const textAscent = 0.74
export const textDescent = 0.22

/** Parts higher than this, in terms of the text's size, stand out of their line: their brackets grow with them. */
export const tallText = 1.3

export const emptyBox: EquationBox = { width: 0, ascent: 0, descent: 0 }

export function textBox(text: string, look: EquationLook): EquationBox {
  // Parts of an equation have no lines of their own.
  if (text === '\n') return emptyBox
  const { size, raise } = look
  const [ascent, descent] = [textAscent * size, textDescent * size]
  const box = { width: widthOf(text, look), ascent, descent, text, look }
  return raise ? boxAround([{ box, x: 0, y: -raise }]) : box
}

/** Signs reach as far as they are drawn: those of sums and integrals are larger than letters. */
export function signBox(sign: string, look: EquationLook): EquationBox {
  const box = textBox(sign, look)
  const metrics = measure(sign, look)
  if (!metrics) return box
  const { actualBoundingBoxAscent: ascent, actualBoundingBoxDescent: descent } = metrics
  return { ...box, ascent, descent }
}

/** The area that the strokes of a text cover, in px upwards and to the right from where the text begins. */
export interface Ink {
  readonly left: number
  readonly right: number
  readonly bottom: number
  readonly top: number
}

export function inkOf(text: string, look: EquationLook): Ink | undefined {
  const metrics = measure(text, look)
  return (
    metrics && {
      left: -metrics.actualBoundingBoxLeft,
      right: metrics.actualBoundingBoxRight,
      bottom: -metrics.actualBoundingBoxDescent,
      top: metrics.actualBoundingBoxAscent,
    }
  )
}

/** px that the first letter reaches out of its box to the left, as an italic "f" does */
export function leanBack({ text, look, parts }: EquationBox): number {
  if (parts) return parts[0] ? leanBack(parts[0].box) : 0
  const metrics = text && look ? measure(text, look) : undefined
  return Math.max(0, metrics?.actualBoundingBoxLeft ?? 0)
}

function widthOf(text: string, look: EquationLook): number {
  return measure(text, look)?.width ?? text.length * look.size * 0.5
}

function measure(text: string, look: EquationLook): TextMetrics | undefined {
  const context = measuringContext()
  if (!context) return undefined
  const slope = hasMark(look.marks, 'em') ? 'italic ' : ''
  const weight = hasMark(look.marks, 'strong') ? 'bold ' : ''
  context.font = slope + weight + namedCssFont(look.size, look.font)
  return context.measureText(text)
}

/** As large as the parts need it. What lies left of 0 doesn't make it larger, and neither do strokes. */
export function boxAround(parts: readonly PlacedBox[], strokes?: readonly Stroke[]): EquationBox {
  let [width, ascent, descent] = [0, 0, 0]
  for (const { box, x, y } of parts) {
    width = Math.max(width, x + box.width)
    ascent = Math.max(ascent, box.ascent - y)
    descent = Math.max(descent, box.descent + y)
  }
  return { width, ascent, descent, parts, strokes }
}

export function beside(boxes: readonly EquationBox[]): EquationBox {
  if (boxes.length === 1) return boxes[0]!
  let width = 0
  const parts = boxes.map(box => {
    const x = width
    width += box.width
    return { box, x, y: 0 }
  })
  return boxAround(parts)
}

export function countTexts(box: EquationBox): number {
  const inner = box.parts ?? []
  return inner.reduce((sum, part) => sum + countTexts(part.box), box.text === undefined ? 0 : 1)
}
