import { Parser } from 'htmlparser2'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { FieldStyles } from '../csv/field-styles.ts'
import { FieldReader } from '../csv/field-values.ts'
import { makeTextWorkbook, type TextWorkbook } from '../csv/text-workbook.ts'
import { FormattedValues } from './formatted-values.ts'
import { PageReader } from './page-reader.ts'
import type { TablePage } from './table-pages.ts'

/** Characters that take half a second */
const longText = 1_000_000
/** Characters of the first rows that are shown: more than a screen has room for */
const topLength = 200_000

/** The first rows of pages that take long, to be shown before the rest. */
export function topOfPages([page, ...others]: readonly TablePage[]): TablePage[] | undefined {
  const { text = '' } = page ?? {}
  const ends = ['</tr', '</TR'].map(tag => text.lastIndexOf(tag, topLength))
  const end = text.length > longText ? Math.max(...ends) : -1
  if (!page || end <= 0) return undefined
  return [{ ...page, text: text.slice(0, end) }, ...others.map(other => ({ ...other, text: '' }))]
}

/** Makes a workbook of web pages, each a sheet. */
export function convertWebTables(pages: readonly TablePage[], budget: ReadingBudget): TextWorkbook {
  const styles = new FieldStyles()
  const fields = new FieldReader(undefined, pages[0]?.text)
  const formatted = new FormattedValues(pages[0]?.text)
  const sheets = pages.map(({ text }) => {
    const reader = new PageReader({ budget, fields, formatted, styles })
    const parser = new Parser(reader)
    parser.write(text)
    parser.end()
    return reader.finish()
  })
  const names = pages.map(({ sheetName }) => sheetName)
  return makeTextWorkbook(sheets, styles.book, names)
}
