import { childElement, childrenNamed, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { readInteger } from '../read-values.ts'
import { formatCategory } from './format-category.ts'

/** More points than a picture of a chart can show. */
const MOST_POINTS = 20000

export type CachedValue = string | number | null

/**
 * The values that a chart keeps of its cells (`c:cat`, `c:val`, `c:tx`, …). Points that the file leaves
 * out are null.
 */
export function readNumbers(parent: XmlElement | undefined): (number | null)[] {
  const cache = findCache(parent)
  return cache
    ? readPoints(cache, text => {
        const value = Number.parseFloat(text)
        return Number.isFinite(value) ? value : null
      })
    : []
}

/** The labels of the categories: of nested ones, all levels in one text. */
export function readLabels(parent: XmlElement | undefined): (string | null)[] {
  const levels = childrenNamed(
    childElement(childElement(parent, 'c:multiLvlStrRef'), 'c:multiLvlStrCache'),
    'c:lvl',
  )
  if (levels.length) return joinLevels(levels.map(level => readPoints(level, text => text)))
  const cache = findCache(parent)
  if (!cache) return []
  const format = childElement(cache, 'c:formatCode')
  const code = format && ownText(format)
  return readPoints(cache, text => formatCategory(text, code))
}

/** The inner level comes first; an outer label stands at the first of its categories. */
function joinLevels(levels: (string | null)[][]): string[] {
  const [inner = [], ...outer] = levels
  const longest = levels.reduce((most, level) => Math.max(most, level.length), inner.length)
  return Array.from({ length: longest }, (_, at) =>
    [...outer.map(level => level[at]).reverse(), inner[at]].filter(Boolean).join(' '),
  )
}

function findCache(parent: XmlElement | undefined): XmlElement | undefined {
  return (
    childElement(childElement(parent, 'c:numRef'), 'c:numCache') ??
    childElement(childElement(parent, 'c:strRef'), 'c:strCache') ??
    childElement(parent, 'c:numLit') ??
    childElement(parent, 'c:strLit')
  )
}

function readPoints<T>(cache: XmlElement, read: (text: string) => T): (T | null)[] {
  const points = childrenNamed(cache, 'c:pt')
  const indexes = points.map(({ attributes }) => readInteger(attributes.idx))
  const count = readInteger(childElement(cache, 'c:ptCount')?.attributes.val)
  const length = indexes.reduce((most, index) => Math.max(most, index + 1), count)
  const values = new Array<T | null>(Math.max(0, Math.min(length, MOST_POINTS))).fill(null)
  points.forEach((point, at) => {
    const index = indexes[at]!
    const value = childElement(point, 'c:v')
    if (value && index >= 0 && index < values.length) values[index] = read(ownText(value))
  })
  return values
}
