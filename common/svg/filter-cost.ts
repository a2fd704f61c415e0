import { scaleOf } from '../matrix.ts'
import { svgCosts as costs } from '../painting/costs.ts'
import { type Box, shareOf, transformed } from './box.ts'
import { lengthOf } from './outline.ts'
import type { Surroundings } from './surroundings.ts'
import { childElements, type SvgElement } from './svg-element.ts'

/** px across which a drawing is usually shown */
const shownWidth = 1000

/** ms that a filter takes for an element that covers a share of the drawing. */
export function filterCost(filter: SvgElement, share: number, place: Surroundings): number {
  const region = regionOf(filter, share, place)
  const steps = childElements(filter)
  return steps.reduce(
    (sum, step) => sum + costs.shape + costs.filterStep * region * factorOf(step, place),
    0,
  )
}

/** Names and numbers count from their beginning: looked for from each sign on, endless ones would take minutes. */
const calledFilters = /(?<![\w-])([\w-]+)\(((?:[^()#]|\([^()]*\))*)\)/g
const lengthsIn = /(?<![\d.])[\d.]+(?=px|r?em)/g

/** The same for filters that a style calls by their names, such as "blur(2px)". */
export function filterCallsCost(calls: string, share: number, { matrix }: Surroundings): number {
  let cost = 0
  for (const [, name, list] of calls.matchAll(calledFilters)) {
    const lengths: readonly string[] = list!.match(lengthsIn) ?? []
    const blur = Math.max(0, ...lengths.map(Number))
    const sigma = /^(?:blur|drop-shadow)$/i.test(name!) ? blur * scaleOf(matrix) * shownWidth : 0
    // They have no region, and reach as far as they can be seen.
    const region = Math.min(1, (Math.sqrt(share) + (6 * sigma) / shownWidth) ** 2)
    cost += costs.shape + costs.filterStep * (Number.isNaN(region) ? 1 : region) * blurFactor(sigma)
  }
  return cost
}

/** Filters go over a region that they name, by default a little more than the element. */
function regionOf({ attributes }: SvgElement, share: number, { matrix }: Surroundings): number {
  const [x, y, width, height] = ['x', 'y', 'width', 'height'].map(key => attributes.get(key))
  if (attributes.get('filterUnits') === 'userSpaceOnUse') {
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

/** How much longer a step takes for each point than a short blur. */
function factorOf({ name, attributes }: SvgElement, { matrix }: Surroundings): number {
  const numbers = (key: string) => (attributes.get(key)?.match(/[-+.\de]+/gi) ?? []).map(Number)
  const shown = (key: string) => Math.max(0, ...numbers(key)) * scaleOf(matrix) * shownWidth
  switch (name) {
    case 'feGaussianBlur':
    case 'feDropShadow':
      return blurFactor(shown('stdDeviation'))
    case 'feMorphology':
      return 1 + Math.min(shown('radius') || 0, shownWidth) / 5
    case 'feConvolveMatrix': {
      const [columns = 3, rows = columns] = numbers('order')
      return (columns * rows) / 5
    }
    case 'feTurbulence':
      return Math.max(1, ...numbers('numOctaves'))
    case 'feDiffuseLighting':
    case 'feSpecularLighting':
      return 1
    default:
      return 0.3
  }
}

/** Wide blurs take browsers longer, up to a width from which they work on a smaller picture. */
function blurFactor(sigma: number): number {
  return Number.isNaN(sigma) ? 1 : Math.min(15, 1 + sigma ** 2 / 1200)
}
