import { childElement, childrenNamed, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { readInteger } from '../read-values.ts'
import { mostGaps } from './chart-limits.ts'

export type CachedValue = string | number | null

/**
 * The values that a chart keeps of its cells (`c:cat`, `c:val`, `c:tx`, …). Points that the file leaves
 * out are null.
 */
export function readNumbers(parent: XmlElement | undefined): (number | null)[] {
  const cache = findCache(parent)
  return cache
    ? readPoints(cache, text => {
        const value = isWrittenDate(text) ? Number.NaN : Number.parseFloat(text)
        return Number.isFinite(value) ? value : null
      })
    : []
}

/** The numbers at which points stand. Empty where one of them is a word: then the points are counted instead. */
export function readPlaces(parent: XmlElement | undefined): (number | null)[] {
  const cache = findCache(parent)
  const texts = cache ? readPoints(cache, text => text) : []
  const isWord = (text: string | null) =>
    text !== null && !text.startsWith('#') && Number.isNaN(Number(text)) && !isWrittenDate(text)
  return texts.some(isWord) ? [] : readNumbers(parent)
}

/** Some programs keep dates as their cells show them, where numbers belong: "01.03.2024". */
export const isWrittenDate = (text: string): boolean => /^\s*\d+([-./])\d+\1\d/.test(text)

/** Whether some values are #N/A, which lines pass by, and the file leaves out none. */
export function lacksOnlyErrors(parent: XmlElement | undefined): boolean {
  const cache = findCache(parent)
  const texts = cache ? readPoints(cache, text => text) : []
  return texts.includes(notAvailable) && !texts.includes(null)
}

const notAvailable = '#N/A'

/** The number format that the cells of the values have. Points may have one of their own. */
export function readFormat(parent: XmlElement | undefined): string | undefined {
  const cache = findCache(parent)
  const format = childElement(cache, 'c:formatCode')
  const shared = format && ownText(format)
  const own = new Set(childrenNamed(cache, 'c:pt').map(({ attributes }) => attributes.formatCode))
  const [only] = own
  return own.size === 1 && only ? only : shared
}

/** The formats of the points, where these have several; null for a point with the shared one. */
export function readOwnFormats(parent: XmlElement | undefined): (string | null)[] | undefined {
  const points = childrenNamed(findCache(parent), 'c:pt')
  const own = new Set(points.map(({ attributes }) => attributes.formatCode))
  if (own.size < 2) return undefined
  const byPoint = new Map(
    points.map(({ attributes }) => [readInteger(attributes.idx), attributes.formatCode ?? null]),
  )
  const length = countPlaces([...byPoint.keys()])
  return Array.from({ length }, (_, at) => byPoint.get(at) ?? null)
}

export function findCache(parent: XmlElement | undefined): XmlElement | undefined {
  return (
    childElement(childElement(parent, 'c:numRef'), 'c:numCache') ??
    childElement(childElement(parent, 'c:strRef'), 'c:strCache') ??
    childElement(parent, 'c:numLit') ??
    childElement(parent, 'c:strLit')
  )
}

/** The points of a cache by their place, null where there is none. */
export function readPoints<T>(cache: XmlElement, read: (text: string) => T): (T | null)[] {
  const points = childrenNamed(cache, 'c:pt')
  const indexes = points.map(({ attributes }) => readInteger(attributes.idx))
  const promised = readInteger(childElement(cache, 'c:ptCount')?.attributes.val)
  const values = new Array<T | null>(countPlaces(indexes, promised)).fill(null)
  points.forEach((point, at) => {
    const index = indexes[at]!
    const value = childElement(point, 'c:v')
    if (value && index >= 0 && index < values.length) values[index] = read(ownText(value))
  })
  return values
}

/** As many places as the file promises. A promise far beyond the points that are there doesn't count. */
function countPlaces(indexes: readonly number[], promised = 0): number {
  const most = indexes.length + mostGaps
  const last = indexes.reduce((highest, index) => Math.max(highest, index), -1)
  return Math.min(most, promised > most ? last + 1 : Math.max(promised, last + 1, 0))
}
