/*
 * Writes the line of a shape as `a:ln`, or gives `noLine` where none is drawn. Most options hold a
 * number that picks a name from one of the lists here by its position, so the order of those lists
 * must stay. Missing options get the usual value, and for joins that depends on the kind of shape.
 */
import { noLine } from '../drawing/color/no-paint.ts'
import { usualLineWidth } from '../drawing/units.ts'
import { pictureFrame, presetOfNumber } from '../drawing/vml/shape-numbers.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { option, strokedFlag } from './option-numbers.ts'
import { isPainted } from './paint-elements.ts'
import type { PaintSource } from './paint-source.ts'
import type { Shape } from './shape.ts'
import { colorElement, storedPaint } from './stored-paint.ts'

const dashes = [
  'solid',
  'sysDash',
  'sysDot',
  'sysDashDot',
  'sysDashDotDot',
  'dot',
  'dash',
  'lgDash',
  'dashDot',
  'lgDashDot',
  'lgDashDotDot',
]
const lineEnds = ['none', 'triangle', 'stealth', 'diamond', 'oval', 'arrow']
const endSizes = ['sm', 'med', 'lg']
/** By number. Lines that say nothing have flat ends. */
const caps = ['rnd', 'sq', undefined]
/**
 * It is 2 here, so a shape without the option and one that stores 2 both get no name for the cap.
 */
const flatCap = caps.indexOf(undefined)
const joins = ['a:bevel', 'a:miter', 'a:round']

/** Shapes with straight sides, arrows and lines with corners: these are sharp unless the file has them round. */
const pointed: ReadonlySet<string | undefined> = new Set([
  ...['rect', 'diamond', 'triangle', 'rtTriangle', 'parallelogram', 'trapezoid'],
  ...['pentagon', 'hexagon', 'octagon', 'plus', 'star5', 'chevron', 'homePlate'],
  ...['rightArrow', 'leftArrow', 'downArrow', 'upArrow', 'leftRightArrow', 'upDownArrow'],
  ...['bentConnector2', 'bentConnector3', 'bentConnector4', 'bentConnector5'],
])

/** `a:ln`: the line around a shape, or that it consists of, with its ends. */
export function lineElement(shape: Shape, source: PaintSource): XmlElement {
  const { options } = shape
  // The shape's own flag wins; only where it is silent does `isPainted` decide.
  const isStroked = options.flag(option.lineFlags, strokedFlag) ?? isPainted(shape)
  if (!isStroked) return noLine
  // Numbers beyond the list get the usual name too: a dash of 6 gives "dash", one of 99 gives
  // "solid".
  const name = (names: readonly string[], id: number, usual = 0) =>
    names[options.number(id) ?? usual] ?? names[usual]!
  const end = (element: string, type: number, width: number, length: number) =>
    makeElement(element, {
      type: name(lineEnds, type),
      w: name(endSizes, width, 1),
      len: name(endSizes, length, 1),
    })
  const color = colorElement(storedPaint.line, options, source)
  const width = options.number(option.lineWidth) ?? usualLineWidth
  const cap = caps[options.number(option.lineCap) ?? flatCap]
  const isPointed = shape.preset === pictureFrame || pointed.has(presetOfNumber.get(shape.preset))
  // A stored number wins over the kind of shape. One beyond the list gives undefined, and then no
  // join is written.
  const join =
    joins[options.number(option.lineJoin) ?? joins.indexOf(isPointed ? 'a:miter' : 'a:round')]
  // The format fixes the order of these children: paint, dashes, join, head, tail.
  return makeElement('a:ln', { w: width, cap }, [
    makeElement('a:solidFill', {}, [color]),
    makeElement('a:prstDash', { val: name(dashes, option.lineDashes) }),
    join ? makeElement(join) : undefined,
    end('a:headEnd', option.lineStart, option.lineStartWidth, option.lineStartLength),
    end('a:tailEnd', option.lineEnd, option.lineEndWidth, option.lineEndLength),
  ])
}
