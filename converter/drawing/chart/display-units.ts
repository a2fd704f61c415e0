/*
 * Scales the numbers of a value axis and of its series' labels by a unit such as thousands, and
 * names that unit in the axis title. It changes the objects it is given, so it must run only once
 * for an axis: a second call would divide again.
 */
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { ColorSource } from '../color/read-color.ts'
import type { ChartAxisJson, NumberShape } from './chart-json.ts'
import { childValue, readNumber } from './child-values.ts'
import { plainNumbers } from './number-shape.ts'
import { readTitle } from './read-chart-text.ts'
import type { ReadSeries } from './read-series.ts'

interface DisplayUnit {
  readonly size: number
  readonly name: string
}

/** By `c:builtInUnit`. */
const builtInUnits: ReadonlyMap<string | undefined, DisplayUnit> = new Map([
  ['hundreds', { size: 1e2, name: 'Hundreds' }],
  ['thousands', { size: 1e3, name: 'Thousands' }],
  ['tenThousands', { size: 1e4, name: 'x 10000' }],
  ['hundredThousands', { size: 1e5, name: 'x 100000' }],
  ['millions', { size: 1e6, name: 'Millions' }],
  ['tenMillions', { size: 1e7, name: 'x 10000000' }],
  ['hundredMillions', { size: 1e8, name: 'x 100000000' }],
  ['billions', { size: 1e9, name: 'Billions' }],
  ['trillions', { size: 1e12, name: 'Trillions' }],
])

/**
 * Changes `axis` and the labels of its `series` so that they count in thousands or whatever the author chose
 * (`c:dispUnits`), and names the unit in the title where the file does. `element` is the axis' `c:valAx`.
 */
export function showDisplayUnit(
  axis: ChartAxisJson,
  element: XmlElement | undefined,
  series: readonly ReadSeries[],
  source: ColorSource,
): void {
  const units = childElement(element, 'c:dispUnits')
  const unit = readUnit(units)
  if (!unit) return
  // Divides a factor that is already there instead of replacing it: 0.01 becomes 0.00001 in
  // thousands. Copying the shape leaves the shared `plainNumbers` unchanged.
  const inUnits = (shape: NumberShape = plainNumbers): NumberShape => ({
    ...shape,
    factor: (shape.factor ?? 1) / unit.size,
  })
  axis.label.numbers = inUnits(axis.label.numbers)
  for (const { config } of series) {
    if (!config.label.hidden) config.label.numbers = inUnits(config.label.numbers)
  }
  const name = readTitle(childElement(units, 'c:dispUnitsLbl'), source, unit.name)
  if (!name) return
  // A title `Sales` in millions becomes `Sales (Millions)`; without a title, the name of the unit
  // is the title.
  axis.title = axis.title ? { ...axis.title, text: `${axis.title.text} (${name.text})` } : name
}

function readUnit(units: XmlElement | undefined): DisplayUnit | undefined {
  // A size of the author's own goes before a built-in unit. Zero, negative or unreadable sizes
  // count as none, and an unknown unit leaves the axis as it is.
  const size = readNumber(childValue(units, 'c:custUnit'))
  if (size && size > 0) return { size, name: `x ${size}` }
  return builtInUnits.get(childValue(units, 'c:builtInUnit'))
}
