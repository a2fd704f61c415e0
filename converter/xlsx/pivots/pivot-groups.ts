import { pushTo } from '#common/push-to.ts'
import {
  type GroupMap,
  type PivotCacheJson,
  type PivotGroupJson,
  type PivotValue,
  pivotValueKey,
  type RangeGrouping,
} from '#sheet/pivot/pivot-json.ts'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { fieldId, readDay, readItems } from './pivot-cache.ts'

/** Finest first */
const dateLevels = ['seconds', 'minutes', 'hours', 'days', 'months', 'quarters', 'years']

/** How each field of a cache gathers values in groups; undefined for those that don't. */
export function readFieldGroups(
  fields: readonly XmlElement[],
  cache: PivotCacheJson,
  budget: ReadingBudget,
): readonly (PivotGroupJson | undefined)[] {
  const groups = fields.map(field => childElement(field, 's:fieldGroup'))
  const chains = listChains(groups)
  const parents = findParents(groups, chains)
  const levels = groups.map(readLevel)

  return groups.map((group, at): PivotGroupJson | undefined => {
    if (!group) return undefined
    const chain = chains[at]!
    const column = chain[0]!
    const parent = parents[at] === undefined ? null : fieldId(parents[at])
    const { items } = levels[at]!
    const range = childElement(group, 's:rangePr')
    if (range) {
      const grouping = readRange(range)
      const isNumber = isNumberRange(range)
      // A column that is grouped by dates is the finest level itself.
      const base = isNumber || column !== at ? fieldId(column) : null
      return { base, parent, type: isNumber ? 'number' : 'datetime', grouping, items }
    }
    if (column === at) return { base: null, parent, type: 'manual' }
    const values = cache.fields?.[column]?.sharedItems?.items ?? []
    // Any number of groups may name the same values.
    budget.addElements(values.length * chain.length)
    // By hand, somebody has said of each value which group it is in: the engine has nothing to work out, and gets the same map
    // as what was asked for and as the result.
    const map = sortIntoGroups(
      values,
      chain.slice(1).map(place => levels[place]!),
    )
    return { base: fieldId(column), parent, type: 'manual', grouping: map, map, items }
  })
}

type Groups = readonly (XmlElement | undefined)[]

/** Groups of groups of groups; files may go round in circles. */
const mostLevels = 20

/** For each field, those from the column whose values are grouped up to the field itself */
function listChains(groups: Groups): readonly (readonly number[])[] {
  // `base` names the field whose values a group gathers, `par` the one that gathers the groups in turn.
  const below = groups.map((group, at) => Number(group?.attributes.base ?? at))
  for (const [at, group] of groups.entries()) {
    const { par } = group?.attributes ?? {}
    if (par !== undefined) below[Number(par)] = at
  }
  return groups.map((_, at) => {
    const chain = [at]
    for (let next = below[at]; chain.length < mostLevels; next = below[next]) {
      if (next === undefined || !groups[next] || chain.includes(next)) break
      chain.unshift(next)
    }
    return chain
  })
}

/**
 * By field, the one that gathers its groups in turn, if there is one. Of several levels of dates, files name only the
 * coarsest as the parent of all.
 */
function findParents(groups: Groups, chains: readonly (readonly number[])[]): readonly number[] {
  const parents: number[] = []
  const dates = new Map<number, number[]>()
  for (const [at, chain] of chains.entries()) {
    const range = childElement(groups[at], 's:rangePr')
    if (range) pushTo(dates, chain[0]!, at)
    else if (chain.length > 1) parents[chain.at(-2)!] = at
  }
  const levelOf = (at: number) =>
    dateLevels.indexOf(childElement(groups[at], 's:rangePr')?.attributes.groupBy ?? '')
  for (const levels of dates.values()) {
    levels.sort((a, b) => levelOf(a) - levelOf(b))
    for (const [place, at] of levels.slice(0, -1).entries()) parents[at] = levels[place + 1]!
  }
  return parents
}

/** How a field sorts the values of its column, or the groups of the field before it in the chain. */
interface Level {
  /** the groups */
  readonly items: readonly PivotValue[]
  /** for each of what is sorted, the place of its group in `items` */
  readonly places: readonly number[]
}

function readLevel(group: XmlElement | undefined): Level {
  const places = childrenNamed(childElement(group, 's:discretePr'), 's:x')
  return {
    items: readItems(childElement(group, 's:groupItems')),
    places: places.map(({ attributes }) => Number(attributes.v ?? -1)),
  }
}

/** The group of each value at the last of the levels. */
function sortIntoGroups(values: readonly PivotValue[], levels: readonly Level[]): GroupMap {
  let places = values.map((_, at) => at)
  let result = values
  for (const { items, places: chosen } of levels) {
    places = places.map(place => chosen[place] ?? -1)
    result = result.map((value, at) => items[places[at]!] ?? value)
  }
  return Object.fromEntries(values.map((value, at) => [pivotValueKey(value), result[at]!]))
}

function isNumberRange({ attributes }: XmlElement): boolean {
  const { groupBy = 'range', startDate } = attributes
  return groupBy === 'range' && startDate === undefined
}

function readRange(range: XmlElement): RangeGrouping {
  const { attributes } = range
  const { autoStart = '1', autoEnd = '1', groupBy = 'range', groupInterval = '1' } = attributes
  const { startNum, endNum, startDate, endDate } = attributes
  const read = (number = '0', date?: string) =>
    date === undefined ? Number(number) : readDay(date)
  const width = Number(groupInterval) || 1
  const isWidth = groupBy === 'range' || (groupBy === 'days' && width > 1)
  return {
    autoStart: readFlag(autoStart),
    autoEnd: readFlag(autoEnd),
    start: read(startNum, startDate),
    end: read(endNum, endDate),
    interval: isWidth ? width : groupBy,
  }
}
