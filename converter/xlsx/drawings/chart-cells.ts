import { memoize, sum } from 'es-toolkit'
import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { categoryWriter } from '../../drawing/chart/category-writer.ts'
import { makePoint } from '../../drawing/chart/make-point.ts'
import { makeElement, value } from '../../xml/make-element.ts'
import { childElement, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { type Area, countCells, readSheetArea } from '../area.ts'
import { plainCellText } from './cell-text.ts'

/** The cells of a sheet by its name: as they are shown, without results of formulas. */
export type CellsOfSheets = ReadonlyMap<string, NonNullable<SheetSnapshot['cells']>>

/** What charts read of the workbook's cells. */
export interface ChartCells {
  readonly cells: CellsOfSheets
  /** The names of sheets that have lost cells: charts keep their own copy, if they have one. */
  readonly damagedSheets?: ReadonlySet<string>
  /** The number format of a cell by its style. */
  readonly codeOf: (style: number | undefined) => string | undefined
  /** Whether a cell has a formula of which the file stores no result. */
  readonly lacksResult?: (cell: object) => boolean
}

interface Block {
  readonly sheet: NonNullable<SheetSnapshot['cells']>
  readonly area: Area
}

/** Several ranges stand in parentheses: "(Data!$A$1:$A$4,Data!$A$9)". Empty unless all are found. */
export function findBlocks(reference: string, cells: CellsOfSheets): readonly Block[] {
  const blocks = listRanges(reference).map(range => findBlock(range, cells))
  return blocks.every(block => block !== undefined) ? blocks : []
}

function listRanges(reference: string): readonly string[] {
  const ranges = /^\((.*)\)$/s.exec(reference)?.[1]?.match(/(?:'(?:[^']|'')*'|[^',])+/g)
  return ranges ?? [reference]
}

export const namesDamagedCells = (reference: string, { damagedSheets }: ChartCells): boolean =>
  listRanges(reference).some(range => {
    const area = readSheetArea(range)
    return area !== undefined && damagedSheets?.has(area.sheetName)
  })

/** Undefined where the reference names no cells of the workbook. */
export function findBlock(reference: string, cells: CellsOfSheets): Block | undefined {
  const found = readSheetArea(reference)
  const sheet = found && cells.get(found.sheetName)
  return sheet && { sheet, area: found.area }
}

/** The cells' own format: that of the copy may be older, or another country's. */
export function withFormat(
  cache: XmlElement,
  { sheet, area }: Block,
  { codeOf }: ChartCells,
): XmlElement {
  const stored = childElement(cache, 'c:formatCode')
  const code = codeOf(sheet[area.top]?.[area.left]?.s)
  if (!code || (stored && ownText(stored) === code)) return cache
  const others = cache.children.filter(one => one !== stored)
  return { ...cache, children: [makeElement('c:formatCode', {}, [code]), ...others] }
}

/** A cache of this name with the cells of all blocks. Undefined where that is more than the file may have. */
export function readCells(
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
