import { scaleOf } from '../matrix.ts'
import { svgCosts as costs, svgWidth } from '../painting/costs.ts'
import { type Box, shareOf, transformed } from './box.ts'
import { lengthOf } from './lengths.ts'
import { numbersIn } from './numbers-in.ts'
import type { Surroundings } from './surroundings.ts'
import { childElements, type SvgElement } from './svg-element.ts'

/** ms that a filter takes for an element that covers a share of the drawing. */
export function filterCost(filter: SvgElement, share: number, place: Surroundings): number {
  const region = regionOf(filter, 'filterUnits', share, place)
  // Its lengths may be parts of what it changes.
  const isInParts = filter.attributes.get('primitiveUnits') === 'objectBoundingBox'
  const unit = svgWidth * (isInParts ? Math.sqrt(share) : scaleOf(place.matrix))
  const steps = childElements(filter).map(step => factorOf(step, unit))
  return costs.filter + costs.filterStep * region * steps.reduce((sum, one) => sum + one, 0)
}

/** The look-behinds let a name or number begin only at its first sign: tried from each, very long ones would take minutes. */
const calledFilters = /(?<![\w-])([\w-]+)\(((?:[^()]|\([^()]*\))*)\)/g
const lengthsIn = /(?<![\w.#-])([\d.]+)([a-z]+)/gi

/** A point is blurred over so many times the deviation on each side. */
const reachOfBlur = 3

/** Like `filterCost`, for filters that a style calls by their names, such as "blur(2px)". */
export function filterCallsCost(calls: string, share: number, place: Surroundings): number {
  let cost = 0
  for (const [, name, list] of calls.matchAll(calledFilters)) {
    if (name!.toLowerCase() === 'url') continue
    const lengths = Array.from(list!.matchAll(lengthsIn), ([length, number, unit]) =>
      /^r?em$/i.test(unit!) ? Number(number) * place.fontSize : lengthOf(length),
    )
    const blur = Math.max(0, ...lengths) * scaleOf(place.matrix) * svgWidth
    const sigma = /^(?:blur|drop-shadow)$/i.test(name!) ? blur : 0
    // They have no region, and reach as far as they can be seen.
    const side = Math.sqrt(share) + (2 * reachOfBlur * sigma) / svgWidth
    const region = Math.min(1, side ** 2)
    cost +=
      costs.filter + costs.filterStep * (Number.isNaN(region) ? 1 : region) * blurFactor(sigma)
  }
  return cost
}

/** Filters and masks go over a region that they name, by default a little more than the element. */
export function regionOf(
  { attributes }: SvgElement,
  unitsKey: 'filterUnits' | 'maskUnits',
  share: number,
  { matrix }: Surroundings,
): number {
  const [x, y, width, height] = ['x', 'y', 'width', 'height'].map(key => attributes.get(key))
  if (attributes.get(unitsKey) === 'userSpaceOnUse') {
    const [left, top] = [lengthOf(x ?? ''), lengthOf(y ?? '')]
    const right = left + lengthOf(width ?? '')
    const box: Box = { left, top, right, bottom: top + lengthOf(height ?? '') }
    return shareOf(transformed(box, matrix))
  }
  const region = share * Math.max(1, partOf(width)) * Math.max(1, partOf(height))
  return Number.isNaN(region) ? 1 : Math.min(1, region)
}

function partOf(text = '120%'): number {
  return Number.parseFloat(text) / (text.includes('%') ? 100 : 1)
}

/**
 * How much longer a step takes for each point than a short blur, as browsers were measured: a straight line through the
 * times where more radius or more numbers take longer. `unit` is px of one unit of its lengths.
 */
function factorOf({ name, attributes }: SvgElement, unit: number): number {
  const numbers = (key: string) => numbersIn(attributes.get(key) ?? '')
  const shown = (key: string) => Math.max(0, ...numbers(key)) * unit
  switch (name) {
    case 'feGaussianBlur':
    case 'feDropShadow':
      return blurFactor(shown('stdDeviation'))
    case 'feMorphology':
      return 3 + atMost(300, shown('radius')) / 2
    case 'feConvolveMatrix': {
      // Browsers leave out a step with a negative one, which must not make up for the others.
      const [columns = 3, rows = columns] = numbers('order').map(Math.abs)
      return 2.5 + (columns * rows) / 2.5
    }
    case 'feTurbulence':
      return (1 + Math.max(1, ...numbers('numOctaves'))) / 4
    case 'feDiffuseLighting':
    case 'feSpecularLighting':
      return 2
    default:
      return 0.6
  }
}

/** Wide blurs take browsers longer, up to a width from which they work on a smaller picture. */
function blurFactor(sigma: number): number {
  return atMost(14, 1 + sigma ** 2 / 1500)
}

/** The most, too, where the value can't be told. */
function atMost(most: number, value: number): number {
  return Number.isNaN(value) ? most : Math.min(most, value)
}
