import { childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { categoryWriter } from './category-writer.ts'
import { mostLevels } from './chart-limits.ts'
import { findCache, readFormat, readPoints } from './read-cache.ts'

/**
 * The labels of the categories: of nested ones, all levels in one text. `format` is for numbers, when it
 * isn't that of the cells.
 */
export function readLabels(parent: XmlElement | undefined, format?: string): (string | null)[] {
  const levels = readLevels(parent)
  if (levels.length) return joinLevels(levels)
  const cache = findCache(parent)
  if (!cache) return []
  if (cache.name.startsWith('c:str')) return readPoints(cache, text => text)
  return readPoints(cache, categoryWriter(format ?? readFormat(parent)))
}

/** Nested labels of categories: each outer one stands in the middle of its own, below these or before them. */
export function readNestedLabels(
  parent: XmlElement | undefined,
  side: 'below' | 'before',
): string[] | undefined {
  const [inner, ...outer] = readLevels(parent)
  if (!inner) return undefined
  const lines = inner.map(label => label ?? '')
  for (const level of outer) {
    const starts = level.flatMap((label, at) => (label === null ? [] : [at]))
    starts.forEach((start, index) => {
      const end = Math.min(starts[index + 1] ?? lines.length, lines.length)
      const middle = Math.floor((start + end - 1) / 2)
      if (middle < start) return
      const own = lines[middle]
      lines[middle] = side === 'below' ? `${own}\n${level[start]}` : `${level[start]}  ${own}`
    })
  }
  return lines
}

function readLevels(parent: XmlElement | undefined): (string | null)[][] {
  const cache = descendant(parent, 'c:multiLvlStrRef', 'c:multiLvlStrCache')
  return childrenNamed(cache, 'c:lvl')
    .slice(0, mostLevels)
    .map(level => readPoints(level, text => text))
}

/** The inner level comes first; an outer label stands at the first of its categories. */
function joinLevels(levels: (string | null)[][]): string[] {
  const [inner = [], ...outer] = levels
  const longest = levels.reduce((most, level) => Math.max(most, level.length), inner.length)
  return Array.from({ length: longest }, (_, at) =>
    [...outer.map(level => level[at]).reverse(), inner[at]].filter(Boolean).join(' '),
  )
}
