import { columnIndexToLabel, toSheetPrefix } from '#sheet/syntax/labels.ts'
import { isInside } from '../area.ts'
import type { FormulaContext, FormulaPlace, WorkbookTable } from './formula-context.ts'

/** Names that may stand before "[". */
const nameBefore = /(?<![\p{L}\p{N}_.\\])[\p{L}_\\][\p{L}\p{N}_.\\]*$/u
const longestName = 255

/**
 * Writes what formulas say of tables, such as `Sales[Amount]` and `Sales[[#This Row],[Amount]]`, as
 * plain cells. Cells of the formula's own row keep their row relative, so that the text can be copied
 * down. Undefined where something in brackets is no part of a known table: a link to another workbook.
 */
export function resolveTableReferences(
  formula: string,
  context: FormulaContext,
  place: FormulaPlace,
): string | undefined {
  if (!formula.includes('[')) return formula
  let text = ''
  /** The formula is written up to here. */
  let written = 0
  let at = 0
  while (at < formula.length) {
    const char = formula[at]!
    if (char === '"' || char === "'") {
      const end = endOfQuotes(formula, at)
      if (char === "'" && formula.slice(at, end).includes('[')) return undefined
      at = end
    } else if (char === '[') {
      const end = endOfBrackets(formula, at)
      const before = formula.slice(Math.max(written, at - longestName), at)
      const name = nameBefore.exec(before)?.[0] ?? ''
      // "[1]Sheet1!A1" names another workbook.
      if (!name && /[\p{L}\p{N}_!]/u.test(formula[end] ?? '')) return undefined
      const table = name ? context.tables.get(name.toLowerCase()) : findTableAround(context, place)
      const area =
        end === -1 || !table ? undefined : pickCells(table, formula.slice(at + 1, end - 1))
      if (!area || !table) return undefined
      text += formula.slice(written, at - name.length) + writeCells(table, area, place)
      written = end
      at = end
    } else {
      at++
    }
  }
  return text + formula.slice(written)
}

function endOfQuotes(text: string, start: number): number {
  const end = text.indexOf(text[start]!, start + 1)
  return end === -1 ? text.length : end + 1
}

/** Within brackets an apostrophe takes the next character for what it is. */
function endOfBrackets(text: string, start: number): number {
  let depth = 0
  for (let at = start; at < text.length; at++) {
    const char = text[at]
    if (char === "'") at++
    else if (char === '[') depth++
    else if (char === ']' && --depth === 0) return at + 1
  }
  return -1
}

function findTableAround(
  { tables }: FormulaContext,
  { sheetName, row, col }: FormulaPlace,
): WorkbookTable | undefined {
  for (const table of tables.values()) {
    if (table.sheetName === sheetName && isInside(table.area, row, col)) return table
  }
  return undefined
}

const tableParts = ['#all', '#data', '#headers', '#totals', '#this row'] as const
type TablePart = (typeof tableParts)[number]

interface TableCells {
  readonly parts: readonly TablePart[]
  /** Both ends inside. */
  readonly columns: readonly [first: number, last: number]
}

/** Reads what stands between the outer brackets. */
function pickCells(table: WorkbookTable, text: string): TableCells | undefined {
  const isOwnRow = text.startsWith('@')
  const content = (isOwnRow ? text.slice(1) : text).trim()
  const items = content.startsWith('[') ? splitItems(content) : content ? [content] : []
  const parts: TablePart[] = isOwnRow ? ['#this row'] : []
  const columns: number[] = []
  for (const item of items) {
    const name = item.toLowerCase()
    // A column that is itself called "#Data" is written "'#Data".
    const part = tableParts.find(one => one === name)
    if (part) {
      parts.push(part)
      continue
    }
    const column = table.columns.get(unescapeName(name))
    if (column === undefined) return undefined
    columns.push(column)
  }
  if (!columns.length) columns.push(0, table.area.right - table.area.left)
  return { parts, columns: [Math.min(...columns), Math.max(...columns)] }
}

const bareItem = /[^,:[]+/y

/** The names in "[#This Row],[A]:[B]", still with their apostrophes, of which scripts write some without brackets. */
function splitItems(text: string): string[] {
  const items: string[] = []
  let at = 0
  while (at < text.length) {
    if (text[at] === '[') {
      const end = endOfBrackets(text, at)
      if (end === -1) break
      items.push(text.slice(at + 1, end - 1))
      at = end
      continue
    }
    bareItem.lastIndex = at
    const [name = ''] = bareItem.exec(text) ?? []
    if (name.trim()) items.push(name.trim())
    at += name.length || 1
  }
  return items
}

function unescapeName(text: string): string {
  return text.replace(/'(.)/gs, '$1')
}

function writeCells(
  table: WorkbookTable,
  { parts, columns: [first, last] }: TableCells,
  { sheetName, row }: FormulaPlace,
): string {
  const prefix = table.sheetName === sheetName ? '' : toSheetPrefix(table.sheetName)
  const left = `$${columnIndexToLabel(table.area.left + first)}`
  const right = `$${columnIndexToLabel(table.area.left + last)}`
  if (parts.includes('#this row')) {
    const line = row + 1
    return prefix + (first === last ? `${left}${line}` : `${left}${line}:${right}${line}`)
  }
  const rows = rowsOf(table, parts)
  if (!rows) return '#REF!'
  const [top, bottom] = rows
  const start = `${left}$${top + 1}`
  return prefix + (top === bottom && first === last ? start : `${start}:${right}$${bottom + 1}`)
}

function rowsOf(
  { area, headerRows, totalsRows }: WorkbookTable,
  parts: readonly TablePart[],
): readonly [top: number, bottom: number] | undefined {
  const data = [area.top + headerRows, area.bottom - totalsRows] as const
  const spans = (parts.length ? parts : ['#data' as const]).map(part => {
    if (part === '#all') return [area.top, area.bottom] as const
    if (part === '#headers') return [area.top, area.top + headerRows - 1] as const
    if (part === '#totals') return [area.bottom - totalsRows + 1, area.bottom] as const
    return data
  })
  const filled = spans.filter(([top, bottom]) => top <= bottom)
  if (!filled.length) return undefined
  return [Math.min(...filled.map(([top]) => top)), Math.max(...filled.map(([, bottom]) => bottom))]
}
