import type { EquationJson, MarkJson, NodeJson } from '../document-json.ts'
import { round } from '../round.ts'
import {
  type EquationBox,
  type EquationLook,
  type Stroke,
  tallText,
  textAscent,
} from './equation-box.ts'
import type { EquationPiece } from './equation-pieces.ts'
import { lineOfText } from './line-of-text.ts'

/** in terms of the text's size; lines of small texts are 1 px wide */
const lineWidth = 1 / 16

/** room between a tall part and what is above it, such as the border of a cell; in terms of the text's size */
const leading = 0.1

interface PlacedText {
  readonly text: string
  readonly look: EquationLook
  readonly x: number
  readonly y: number
}

/**
 * A part of an equation as a node that stands in its line. `look` is that of its signs, `instead` the same part
 * as text, for the clipboard and for screen readers.
 */
export function drawEquation(
  box: EquationBox,
  look: EquationLook,
  instead: readonly EquationPiece[],
): NodeJson {
  const texts: PlacedText[] = []
  const lines: string[] = []
  const place = ({ text, look, strokes, parts }: EquationBox, x: number, y: number) => {
    if (text && look) texts.push({ text, look, x, y })
    for (const stroke of strokes ?? []) lines.push(outline(stroke, x, y))
    for (const part of parts ?? []) place(part.box, x + part.x, y + part.y)
  }
  place(box, 0, 0)
  const looks = texts.length > 0 ? texts.map(text => text.look) : [look]
  // The engine draws the lines of the equation in the node's colour, and what is behind the whole in its background.
  const own = unspaced(look).filter(({ _ }) => _ !== 'color' && _ !== 'background_color')
  const color = commonMark(looks, 'color') ?? look.marks.find(({ _ }) => _ === 'color')
  const ground = commonMark(looks, 'background_color')
  const marks = [...own, ...(color ? [color] : []), ...(ground ? [ground] : [])]
  const isTall = box.ascent > tallText * textAscent * look.size
  const attrs: EquationJson = {
    text: lineOfText(instead),
    width: round(box.width),
    // Whole px, so that the letters beside it stay on whole pixels, too.
    height: Math.ceil(box.ascent + (isTall ? leading * look.size : 0)),
    depth: Math.ceil(box.descent),
    ...(lines.length > 0 && {
      lines: lines.join(''),
      lineWidth: round(Math.max(1, look.size * lineWidth)),
    }),
    texts: texts.map(({ text, look, x, y }) => {
      return { text, x: round(x), y: round(y), size: round(look.size), marks: unspaced(look) }
    }),
  }
  return { type: 'equation', attrs: { ...attrs }, marks }
}

/** Letters of equations are measured, and so drawn, without the spacing of the text around them. */
const unspaced = ({ marks }: EquationLook) => marks.filter(({ _ }) => _ !== 'letter_spacing')

/** Undefined where the looks differ in it. */
function commonMark(looks: readonly EquationLook[], name: string): MarkJson | undefined {
  const markOf = ({ marks }: EquationLook) => marks.find(({ _ }) => _ === name)
  const first = markOf(looks[0]!)
  return looks.every(look => markOf(look)?.value === first?.value) ? first : undefined
}

function outline({ points, isCurved }: Stroke, x: number, y: number): string {
  const [first, ...others] = points.map(point => `${round(x + point[0])} ${round(y + point[1])}`)
  return `M${first}${isCurved ? 'C' : 'L'}${others.join(' ')}`
}
