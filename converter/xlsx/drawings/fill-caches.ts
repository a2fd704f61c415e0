import { memoize, sum } from 'es-toolkit'
import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { categoryWriter } from '../../drawing/chart/category-writer.ts'
import { mostLevels } from '../../drawing/chart/chart-limits.ts'
import { makePoint } from '../../drawing/chart/make-point.ts'
import { isWrittenDate } from '../../drawing/chart/read-cache.ts'
import { makeElement, value } from '../../xml/make-element.ts'
import { replaceChildren } from '../../xml/replace-children.ts'
import {
  childElement,
  descendant,
  elements,
  isElement,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { type Area, countCells, readSheetArea } from '../area.ts'
import { plainCellText } from './cell-text.ts'

/** The cells of a sheet by its name: as they are shown, without results of formulas. */
export type CellsOfSheets = ReadonlyMap<string, NonNullable<SheetSnapshot['cells']>>

/** The copies of cells, by the references that they belong to. */
const caches: ReadonlyMap<string, string> = new Map([
  ['c:numRef', 'c:numCache'],
  ['c:strRef', 'c:strCache'],
])

export interface ChartCells {
  readonly cells: CellsOfSheets
  /** The number format of a cell by its style. */
  readonly codeOf: (style: number | undefined) => string | undefined
  /** Whether a cell has a formula of which the file stores no result. */
  readonly lacksResult?: (cell: object) => boolean
}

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

interface Block {
  readonly sheet: NonNullable<SheetSnapshot['cells']>
  readonly area: Area
}

/** Several ranges stand in parentheses: "(Data!$A$1:$A$4,Data!$A$9)". Empty unless all are found. */
function findBlocks(reference: string, cells: CellsOfSheets): readonly Block[] {
  const ranges = /^\((.*)\)$/s.exec(reference)?.[1]?.match(/(?:'(?:[^']|'')*'|[^',])+/g)
  const blocks = (ranges ?? [reference]).map(range => findBlock(range, cells))
  return blocks.every(block => block !== undefined) ? blocks : []
}

export function findBlock(reference: string, cells: CellsOfSheets): Block | undefined {
  const found = readSheetArea(reference)
  const sheet = found && cells.get(found.sheetName)
  return sheet && { sheet, area: found.area }
}

/** The cells' own format: that of the copy may be older, or another country's. */
function withFormat(cache: XmlElement, { sheet, area }: Block, { codeOf }: ChartCells): XmlElement {
  const stored = childElement(cache, 'c:formatCode')
  const code = codeOf(sheet[area.top]?.[area.left]?.s)
  if (!code || (stored && ownText(stored) === code)) return cache
  const others = cache.children.filter(one => one !== stored)
  return { ...cache, children: [makeElement('c:formatCode', {}, [code]), ...others] }
}

function readCells(
  name: string,
  blocks: readonly Block[],
  { codeOf, lacksResult }: ChartCells,
  budget: ReadingBudget,
): XmlElement | undefined {
  const holdsNumbers = name === 'c:numCache'
  const filled = blocks.map(countFilled)
  if (!budget.affordElements(sum(filled))) return undefined
  const points: XmlElement[] = []
  // Reading a format takes ten times as long as writing a number in it.
  const writerOf = memoize(categoryWriter)
  let first = 0
  for (const [index, { sheet, area }] of blocks.entries()) {
    const width = area.right - area.left + 1
    for (let at = 0; at < filled[index]!; at++) {
      const cell = sheet[area.top + Math.floor(at / width)]?.[area.left + (at % width)]
      // Programs that compute nothing store 0 for a formula. An empty cell has no point.
      const isUnknown = holdsNumbers && cell && lacksResult?.(cell)
      const plain = isUnknown ? '0' : plainCellText(cell?.v)
      if (plain === undefined) continue
      // Names are what the cells show, such as dates.
      const isShown = !holdsNumbers && typeof cell?.v === 'number'
      const text = isShown ? writerOf(codeOf(cell.s))(plain) : plain
      points.push(makePoint(first + at, text))
    }
    first += countCells(area)
  }
  return makeElement(name, {}, [value('c:ptCount', first), ...points])
}

/** The cells of a block up to the last row that the sheet has: charts may name whole columns. */
function countFilled({ sheet, area }: Block): number {
  const bottom = Math.min(area.bottom, lastRowOf(sheet))
  return Math.max(0, countCells({ ...area, bottom }))
}

const lastRows = new WeakMap<Block['sheet'], number>()

/** -1 for an empty sheet */
function lastRowOf(sheet: Block['sheet']): number {
  // An object lists whole numbers in ascending order, whichever was added first.
  const last = lastRows.get(sheet) ?? Number(Object.keys(sheet).at(-1) ?? -1)
  lastRows.set(sheet, last)
  return last
}
