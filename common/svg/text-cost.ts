import { scaleOf } from '../matrix.ts'
import { svgCosts as costs } from '../painting/costs.ts'
import type { Box } from './box.ts'
import { addPaint } from './paint-cost.ts'
import type { Painter } from './painter.ts'
import { placeOf, type Surroundings, within } from './surroundings.ts'
import type { SvgElement } from './svg-element.ts'
import { TextExtent } from './text-extent.ts'

/** Adds what a text takes, and gives a box that holds it. */
export function drawText(element: SvgElement, place: Surroundings, painter: Painter): Box {
  const extent = new TextExtent()
  paintLetters(element, place, painter, { extent, letterCost: costs.letter })
  return placeOf({ box: extent.box, length: 0, pointCount: 0 }, place)
}

/** Each letter takes `letterCost`, but for those that are moved. */
function paintLetters(
  element: SvgElement,
  place: Surroundings,
  painter: Painter,
  { extent, letterCost }: { readonly extent: TextExtent; readonly letterCost: number },
): void {
  const { name, attributes, children } = element
  painter.add(placesCost(element))
  extent.place(element, place)
  // Stretched letters keep their places to each other.
  const isSpaced =
    attributes.has('textLength') && attributes.get('lengthAdjust') !== 'spacingAndGlyphs'
  const isFitted = name === 'textPath' || isSpaced
  const ownCost = isFitted ? costs.movedLetter : letterCost
  let own = 0
  for (const child of children) {
    if (typeof child === 'string') {
      own += child.length
      if (child.trim() !== '') extent.write(child.length, place.fontSize)
    } else {
      painter.add(costs.shape)
      paintLetters(child, within(child, place), painter, {
        extent,
        letterCost: ownCost,
      })
    }
  }
  if (own === 0) return
  painter.add(own * ownCost)
  const area = own * (place.fontSize * scaleOf(place.matrix)) ** 2
  addPaint(Number.isNaN(area) ? 1 : Math.min(1, area), place, painter)
}

/** Of a text that has lists of places, one for each of its letters. */
function placesCost({ attributes }: SvgElement): number {
  const count = (key: string) => attributes.get(key)?.match(/[^\s,]+/g)?.length ?? 0
  return Math.max(
    Math.max(count('x'), count('y')) * costs.placedLetter,
    Math.max(count('dx'), count('dy'), count('rotate')) * costs.movedLetter,
  )
}
