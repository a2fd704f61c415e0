import { readChart } from '../chart/read-chart.ts'
import { readTheme } from '../read-theme.ts'
import { xml } from './drawing-fixtures.ts'

/** The points of a cache. */
export const points = (values: readonly (string | number | null)[]) =>
  `<c:ptCount val="${values.length}"/>${values
    .map((value, at) => (value === null ? '' : `<c:pt idx="${at}"><c:v>${value}</c:v></c:pt>`))
    .join('')}`

export const numbers = (name: string, values: readonly (number | null)[], format = 'General') =>
  `<c:${name}><c:numRef><c:numCache><c:formatCode>${format}</c:formatCode>${points(values)}</c:numCache></c:numRef></c:${name}>`

export const series = (name: string, content: string) =>
  `<c:ser><c:tx><c:strRef><c:strCache>${points([name])}</c:strCache></c:strRef></c:tx>${content}</c:ser>`

/** A chart with that plot area. */
export const read = (plot: string, more = '', style = '', theme = readTheme(undefined)) =>
  readChart(
    xml(
      `<c:chartSpace>${style}<c:chart><c:plotArea>${plot}</c:plotArea>${more}</c:chart></c:chartSpace>`,
    ),
    { theme },
  )
