import { Parser } from 'htmlparser2'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { FieldStyles } from '../csv/field-styles.ts'
import { FieldReader } from '../csv/field-values.ts'
import { makeTextWorkbook, type TextWorkbook } from '../csv/text-workbook.ts'
import { decodePage } from '../text/decode-page.ts'
import { pagesInWebArchive } from '../text/web-archive.ts'
import { PageReader } from './page-reader.ts'

/** Characters that take half a second */
const longText = 1_000_000
/** Characters whose rows no screen shows at once */
const topLength = 200_000

/** Excel's own page of links to the sheets, in a workbook that it saved as web pages */
const tabs = /<a [^>]*target="?frSheet/i

/** The pages in a file that have tables with cells. */
export function findTablePages(bytes: Uint8Array): string[] {
  const text = decodePage(bytes)
  const pages = [...pagesInWebArchive(text)]
  return (pages.length > 0 ? pages : [text]).filter(
    page => /<t[dh][\s>]/i.test(page) && !tabs.test(page),
  )
}

/** The first rows of pages that take long, to be shown before the rest. */
export function topOfPages([page = '', ...others]: readonly string[]): string[] | undefined {
  const end = page.length > longText ? page.lastIndexOf('</tr', topLength) : -1
  return end > 0 ? [page.slice(0, end), ...others.map(() => '')] : undefined
}

/** Makes a workbook of web pages, each a sheet. */
export function convertWebTables(pages: readonly string[], budget: ReadingBudget): TextWorkbook {
  const styles = new FieldStyles()
  const fields = new FieldReader(undefined, pages[0])
  const sheets = pages.map(page => {
    const reader = new PageReader({ budget, fields, styles })
    const parser = new Parser(reader)
    parser.write(page)
    parser.end()
    return reader.finish()
  })
  return makeTextWorkbook(sheets, styles.book)
}
