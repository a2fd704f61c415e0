import { readFlag } from '../../drawing/read-values.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { Area } from '../area.ts'
import { labelOf } from './rule-operands.ts'

/** A rule that compares cells with each other names all of its areas. With more of them it would never be done. */
const mostComparedAreas = 2000
/** Rules for cells that are like others, or stand out among them. */
export const comparingRules: ReadonlySet<string> = new Set([
  'duplicateValues',
  'uniqueValues',
  'aboveAverage',
  'top10',
])

/** The condition of a comparing rule for one cell. */
export function compareCells(
  attributes: XmlElement['attributes'],
  areas: readonly Area[],
  cell: string,
): string | undefined {
  if (areas.length > mostComparedAreas) return undefined
  const ranges = areas.map(area => labelOf(area, '$'))
  if (attributes.type === 'top10') return writeRank(attributes, ranges, cell)
  if (attributes.type === 'aboveAverage') return writeAverage(attributes, ranges, cell)
  const count = ranges.map(range => `COUNTIF(${range},${cell})`).join('+')
  return `AND(${cell}<>"",${count}${attributes.type === 'uniqueValues' ? '=1' : '>1'})`
}

function writeRank(
  { rank = '10', percent, bottom }: XmlElement['attributes'],
  ranges: readonly string[],
  cell: string,
): string {
  const count = `COUNT(${ranges.join()})`
  const number = Number(rank) || 10
  const place = readFlag(percent) ? `MAX(1,INT(${count}*${number}/100))` : `MIN(${count},${number})`
  const isBottom = readFlag(bottom)
  if (ranges.length === 1) {
    const limit = `${isBottom ? 'SMALL' : 'LARGE'}(${ranges[0]},${place})`
    return `AND(ISNUMBER(${cell}),${cell}${isBottom ? '<=' : '>='}${limit})`
  }
  // The functions for ranks take a single range.
  const better = ranges.map(range => `COUNTIF(${range},"${isBottom ? '<' : '>'}"&${cell})`)
  return `AND(ISNUMBER(${cell}),${better.join('+')}<${place})`
}

function writeAverage(
  { aboveAverage, equalAverage, stdDev }: XmlElement['attributes'],
  ranges: readonly string[],
  cell: string,
): string {
  const list = ranges.join()
  const isBelow = aboveAverage !== undefined && !readFlag(aboveAverage)
  const deviations = Number(stdDev) || 0
  const limit = `AVERAGE(${list})${deviations ? `${isBelow ? '-' : '+'}${deviations}*STDEVP(${list})` : ''}`
  const sign = (isBelow ? '<' : '>') + (readFlag(equalAverage) ? '=' : '')
  return `AND(ISNUMBER(${cell}),${cell}${sign}${limit})`
}
