import { scaleOf } from '../matrix.ts'
import { svgCosts as costs } from '../painting/costs.ts'
import type { Box } from './box.ts'
import { addPaint } from './paint-cost.ts'
import type { Painter } from './painter.ts'
import { placeOf, type Surroundings, within } from './surroundings.ts'
import type { SvgElement } from './svg-element.ts'

/** Adds what a text takes, and gives a box that surely holds it. */
export function drawText(element: SvgElement, place: Surroundings, painter: Painter): Box {
  const count = paintLetters(element, place, painter, costs.letter)
  const [x, y] = ['x', 'y'].map(key => Number.parseFloat(element.attributes.get(key) ?? '0'))
  const reach = count * place.fontSize
  const box = { left: x! - reach, top: y! - place.fontSize, right: x! + reach, bottom: y! }
  return placeOf({ box, length: 0, pointCount: 0 }, place)
}

/** Gives how many there are. Each takes `letterCost`, but for those that are moved. */
function paintLetters(
  element: SvgElement,
  place: Surroundings,
  painter: Painter,
  letterCost: number,
): number {
  const { name, attributes, children } = element
  painter.add(placesCost(element))
  // Stretched letters keep their places to each other.
  const isSpaced =
    attributes.has('textLength') && attributes.get('lengthAdjust') !== 'spacingAndGlyphs'
  const isFitted = name === 'textPath' || isSpaced
  const ownCost = isFitted ? costs.movedLetter : letterCost
  let inner = 0
  let own = 0
  for (const child of children) {
    if (typeof child === 'string') own += child.length
    else {
      painter.add(costs.shape)
      inner += paintLetters(child, within(child, place), painter, ownCost)
    }
  }
  if (own === 0) return inner
  painter.add(own * ownCost)
  const area = own * (place.fontSize * scaleOf(place.matrix)) ** 2
  addPaint(Number.isNaN(area) ? 1 : Math.min(1, area), place, painter)
  return inner + own
}

/** Of a text that has lists of places, one for each of its letters. */
function placesCost({ attributes }: SvgElement): number {
  const count = (key: string) => attributes.get(key)?.match(/[^\s,]+/g)?.length ?? 0
  return Math.max(
    Math.max(count('x'), count('y')) * costs.placedLetter,
    Math.max(count('dx'), count('dy'), count('rotate')) * costs.movedLetter,
  )
}
