import type { ReadingBudget } from '../../container/reading-budget.ts'
import { mostLevels } from '../../drawing/chart/chart-limits.ts'
import { isWrittenDate } from '../../drawing/chart/read-cache.ts'
import { makeElement } from '../../xml/make-element.ts'
import { replaceChildren } from '../../xml/replace-children.ts'
import {
  childElement,
  descendant,
  elements,
  isElement,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { type ChartCells, findBlock, findBlocks, readCells, withFormat } from './chart-cells.ts'

/** The copies of cells, by the references that they belong to. */
const caches: ReadonlyMap<string, string> = new Map([
  ['c:numRef', 'c:numCache'],
  ['c:strRef', 'c:strCache'],
])

/**
 * Charts keep a copy of the values that they show, from which their scales, titles and colours are worked
 * out. Programs other than office suites leave it out, or the number format: it is read from the cells then.
 */
export function fillCaches(
  element: XmlElement,
  source: ChartCells,
  budget: ReadingBudget,
): XmlElement {
  const cacheName = caches.get(element.name)
  if (cacheName) return fillReference(element, cacheName, source, budget)
  if (element.name === 'c:cat') return fillCategories(element, source, budget)
  return fillChildren(element, source, budget)
}

function fillReference(
  element: XmlElement,
  cacheName: string,
  source: ChartCells,
  budget: ReadingBudget,
): XmlElement {
  const formula = childElement(element, 'c:f')
  const blocks = formula ? findBlocks(ownText(formula), source.cells) : []
  if (!blocks[0]) return element
  const stored = childElement(element, cacheName)
  const isFilled = stored && hasPoints(stored) && !holdsWrittenDates(stored)
  const cache = isFilled ? stored : (readCells(cacheName, blocks, source, budget) ?? stored)
  const filled =
    cache && (cacheName === 'c:numCache' ? withFormat(cache, blocks[0], source) : cache)
  if (!filled || filled === stored) return element
  return { ...element, children: [...element.children.filter(one => one !== stored), filled] }
}

/** Names in several rows or columns are those of several levels, the innermost beside the values. */
function fillCategories(element: XmlElement, source: ChartCells, budget: ReadingBudget) {
  const [reference] = elements(element)
  const isReference = reference && /^c:(?:num|str|multiLvlStr)Ref$/.test(reference.name)
  const formula = isReference && childElement(reference, 'c:f')
  const hasCache = reference?.children.some(child => isElement(child) && child !== formula)
  const block = formula && !hasCache && findBlock(ownText(formula), source.cells)
  if (!block) return fillChildren(element, source, budget)
  const { top, left, bottom, right } = block.area
  const [rows, cols] = [bottom - top + 1, right - left + 1]
  if (rows === 1 || cols === 1) return fillChildren(element, source, budget)
  // Names run along the longer side, levels along the shorter one.
  const areas = Array.from({ length: Math.min(rows, cols, mostLevels) }, (_, at) =>
    rows > cols
      ? { ...block.area, left: right - at, right: right - at }
      : { ...block.area, top: bottom - at, bottom: bottom - at },
  )
  const levels = areas.flatMap(
    area => readCells('c:lvl', [{ ...block, area }], source, budget) ?? [],
  )
  const cache = makeElement('c:multiLvlStrCache', {}, levels)
  return { ...element, children: [makeElement('c:multiLvlStrRef', {}, [formula, cache])] }
}

function fillChildren(element: XmlElement, source: ChartCells, budget: ReadingBudget): XmlElement {
  return replaceChildren(element, child => fillCaches(child, source, budget))
}

/** A cache may count points and list none, where all cells are empty. */
function hasPoints(cache: XmlElement): boolean {
  const count = childElement(cache, 'c:ptCount')
  return childElement(cache, 'c:pt') !== undefined || Number(count?.attributes.val) > 0
}

function holdsWrittenDates(cache: XmlElement): boolean {
  const text = descendant(cache, 'c:pt', 'c:v')
  return cache.name === 'c:numCache' && text !== undefined && isWrittenDate(ownText(text))
}
