import { joinBytes } from '../../container/join-bytes.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { FileImages } from '../../images/file-images.ts'
import { convertXlsx } from '../../xlsx/convert-xlsx.ts'
import type { WorkbookPayload } from '../../xlsx/workbook-payload.ts'
import { findLastTag, findTag } from '../../xml/find-tag.ts'
import { parseXml } from '../../xml/parse-xml.ts'
import type { ElementTaker } from '../../xml/tree-builder.ts'
import { WorkbookWriter } from './workbook-writer.ts'

const contentPart = 'content.xml'
/** More than any screen shows, and some to scroll through. */
const topRows = 100
/** ">" */
const tagEnd = 0x3e

/**
 * What a screen shows of a long spreadsheet at first, with the stored results of formulas. Its index names
 * all sheets. Undefined for a file that has no more than that, or begins with a sheet that nobody sees.
 */
export function readTop(file: OfficePackage): WorkbookPayload | undefined {
  const whole = file.readBytes(contentPart)
  const xml = whole && cutContent(whole)
  if (!xml) return undefined
  const writer = new WorkbookWriter(file)
  // Pictures and charts come with the rest, of which charts may show cells.
  const isTaken: ElementTaker = (element, around) =>
    element.name.startsWith('draw:') || writer.take(element, around)
  const content = parseXml(xml, file.budget, isTaken)
  const top = writer.finish(content)
  const { object_id, content: book } = convertXlsx(top, new FileImages(top), { isBeginning: true })
  const first = book.sh_1 as { readonly cells?: object } | undefined
  if (isHidden(book.index) || Object.keys(first?.cells ?? {}).length === 0) return undefined
  return { object_id, content: { index: book.index, style: book.style, sh_1: first } }
}

function isHidden(index: object): boolean {
  const { sheets } = index as { readonly sheets: Record<string, { readonly hidden?: boolean }> }
  return sheets.sh_1?.hidden ?? false
}

/** The content up to the end of the first `topRows` rows, with all later sheets empty. */
function cutContent(xml: Uint8Array): Uint8Array | undefined {
  let row = findTag(xml, 'spreadsheet')
  for (let count = 0; count < topRows && row !== -1; count++)
    row = findTag(xml, '/table-row', row + 1)
  const last = findLastTag(xml, '/table')
  if (row === -1 || last < row) return undefined
  const tagAt = (at: number) => xml.subarray(at, xml.indexOf(tagEnd, at) + 1)
  const end = tagAt(last)
  const pieces = [xml.subarray(0, row), tagAt(row), end]
  for (let at = findTag(xml, 'table', row); at !== -1; at = findTag(xml, 'table', at + 1)) {
    pieces.push(tagAt(at), end)
  }
  return joinBytes([...pieces, xml.subarray(last + end.length)])
}
