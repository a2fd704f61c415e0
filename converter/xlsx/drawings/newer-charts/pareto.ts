import { sum } from 'es-toolkit'
import { readLabels } from '../../../drawing/chart/category-labels.ts'
import { readFormat, readNumbers } from '../../../drawing/chart/read-cache.ts'
import { makeElement, value } from '../../../xml/make-element.ts'
import { childElement, elements, type XmlElement } from '../../../xml/xml-element.ts'
import { makeName, makeNames, makeNumbers } from './literals.ts'

/**
 * Columns from the highest to the lowest, and a line for the share that all so far have of the whole. `lineLook` is how
 * this line is drawn.
 */
export function makePareto(
  series: XmlElement,
  lineLook: XmlElement | undefined,
): { columns: XmlElement; line: XmlElement } {
  const cells = childElement(series, 'c:val')
  const labels = readLabels(childElement(series, 'c:cat'))
  // Categories may come several times.
  const sums = new Map<string, number>()
  readNumbers(cells).forEach((number, at) => {
    const name = labels[at] ?? ''
    sums.set(name, (sums.get(name) ?? 0) + (number ?? 0))
  })
  const sorted = [...sums].sort(([, a], [, b]) => b - a)
  const heights = sorted.map(([, height]) => height)
  const whole = sum(heights) || 1
  let reached = 0
  const shares = heights.map(height => {
    reached += height
    return reached / whole
  })
  const names = makeNames(sorted.map(([name]) => name))
  const columns = makeElement('c:ser', {}, [
    value('c:idx', 0),
    value('c:order', 0),
    ...elements(series).filter(({ name }) => !['c:cat', 'c:val', 'c:dPt'].includes(name)),
    names,
    makeNumbers(heights, readFormat(cells)),
  ])
  return {
    columns,
    line: makeElement('c:ser', {}, [
      value('c:idx', 1),
      value('c:order', 1),
      makeName('Pareto'),
      lineLook,
      names,
      makeNumbers(shares, '0%'),
    ]),
  }
}
