import { isOfficeArchive } from '#common/files/is-office-archive.ts'
import { isPdf } from '#common/files/is-pdf.ts'
import { formatOfEnding } from '#common/files/office-endings.ts'
import { ReadingBudget } from './container/reading-budget.ts'
import type { Reading, Watcher } from './reading.ts'
import { isRtf } from './rtf/is-rtf.ts'
import { isWebPage } from './text/is-web-page.ts'
import type { TablePage } from './web-tables/table-pages.ts'

/** Tables that are mere text: web pages that are named like a workbook, and files of values. Undefined for other files. */
export async function openPlainTables(
  bytes: Uint8Array,
  extension: string,
  reportWork: () => void,
  watcher?: Watcher,
): Promise<Reading | undefined> {
  if (formatOfEnding(extension)?.kind === 'xlsx' && isWebPage(bytes)) {
    const { findTablePages } = await import('./web-tables/table-pages.ts')
    const pages = findTablePages(bytes)
    if (pages.length > 0) return readWebTables(pages, reportWork, watcher)
  }
  // Documents and workbooks that are only named so are left to their own readers.
  const isText = extension === 'csv' && !isOfficeArchive(bytes) && !isRtf(bytes)
  return isText ? readCsv(bytes, watcher) : undefined
}

/** Many programs write tables as a web page, and name it like a workbook. */
async function* readWebTables(
  pages: readonly TablePage[],
  reportWork: () => void,
  watcher: Watcher | undefined,
): Reading {
  const { convertWebTables, topOfPages } = await import('./web-tables/convert-web-tables.ts')
  const budget = new ReadingBudget(reportWork)
  const top = watcher && topOfPages(pages)
  if (top) yield { payload: convertWebTables(top, budget), kind: 'xlsx' }
  return { payload: convertWebTables(pages, budget), kind: 'xlsx' }
}

async function* readCsv(bytes: Uint8Array, watcher: Watcher | undefined): Reading {
  // No other reader here takes a PDF file, and as a table it would be pages of meaningless signs.
  if (isPdf(bytes)) throw new Error('The file is no table.')
  const { convertCsv, textOf, topLines } = await import('./csv/convert-csv.ts')
  const text = textOf(bytes)
  const top = watcher && topLines(text)
  if (top !== undefined) yield { payload: convertCsv(top), kind: 'xlsx' }
  return { payload: convertCsv(text), kind: 'xlsx' }
}
