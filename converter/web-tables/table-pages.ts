import { decodePage } from '../text/decode-page.ts'
import { partsOfWebArchive } from '../text/web-archive.ts'
import { decodeEntities } from '../xml/decode-entities.ts'

/** A web page that is a sheet. */
export interface TablePage {
  readonly text: string
  /** Office programs and scripts leave it in the page or in the one that names all sheets. */
  readonly sheetName: string | undefined
}

/** Excel's own page of links to the sheets, in a workbook that it saved as web pages */
const tabs = /<a [^<>]*target="?frSheet/i

/** The pages in a file that have tables with cells. */
export function findTablePages(bytes: Uint8Array): TablePage[] {
  const text = decodePage(bytes)
  const parts = partsOfWebArchive(text).filter(({ type }) => type === 'text/html')
  const pages = parts.map(part => ({ text: part.readText(), file: fileOf(part.location) }))
  if (pages.length === 0) pages.push({ text, file: '' })
  const names = pages.flatMap(page => listSheetNames(page.text))
  return pages
    .filter(page => /<t[dh][\s>]/i.test(page.text) && !tabs.test(page.text))
    .map(({ text, file }) => ({
      text,
      sheetName: names.find(named => named.file === file)?.name ?? listSheetNames(text)[0]?.name,
    }))
}

function listSheetNames(page: string): { name: string; file: string }[] {
  const sheets = page.matchAll(
    /<x:ExcelWorksheet>\s*<x:Name>([^<]{1,100})<(.{0,2000}?)<\/x:ExcelWorksheet>/gis,
  )
  return Array.from(sheets, ([, name = '', rest = '']) => ({
    name: decodeEntities(name).trim(),
    file: fileOf(/HRef="([^"]*)"/i.exec(rest)?.[1] ?? ''),
  }))
}

function fileOf(address: string): string {
  return address.slice(address.lastIndexOf('/') + 1)
}
