import { isOfficeArchive } from '#common/files/is-office-archive.ts'
import { isPageInstead } from '#common/files/is-page-instead.ts'
import { isPdf } from '#common/files/is-pdf.ts'
import { formatOfEnding } from '#common/files/office-endings.ts'
import { isRtf } from '#converter/rtf/is-rtf.ts'
import { isPlainText } from '#converter/text/is-plain-text.ts'
import type { FoundContent } from '#om/shell/types/item-config.ts'

/** Bytes at the start of a file, which are enough to tell its kind */
const startSize = 1024

/** SYLK tables and web pages saved as MHTML: texts, but not to be read as they are. */
const unreadableText = /^(?:ID;P|MIME-Version:)/i

/** What a file really is. Undefined if its kind is unknown, or fits the ending that it is `named` by. */
export async function recogniseFile(file: Blob, named: string): Promise<FoundContent | undefined> {
  if (await isPageInstead(file, named)) return undefined
  const start = new Uint8Array(await file.slice(0, startSize).arrayBuffer())
  const extension = findRightExtension(start, named)
  return extension === undefined ? undefined : { extension, content: file }
}

/** The ending that a file with such a start should have. Undefined where it opens with the one that it is `named` by. */
export function findRightExtension(start: Uint8Array, named: string): string | undefined {
  const bytes = start.subarray(0, startSize)
  const format = formatOfEnding(named)
  if (isPdf(bytes)) return named === 'pdf' ? undefined : 'pdf'
  // Any office ending will do, even a wrong one: each reader of office files takes those of the others, too.
  if (isRtf(bytes)) return format ? undefined : 'rtf'
  if (isOfficeArchive(bytes)) return format ? undefined : 'docx'
  const isWorkbook = format?.kind === 'xlsx' && format.format !== 'csv'
  return isWorkbook && isPlainText(bytes) ? endingOfTable(String.fromCharCode(...bytes)) : undefined
}

/**
 * The ending for a text that is named like a workbook, as many programs write tables. Of web pages only those without a table
 * come here, which are shown as documents: the reader of workbooks has opened the others itself.
 */
function endingOfTable(text: string): string | undefined {
  if (/^[^\w<]*</.test(text)) return /<(?:html|head|body|div)\b/i.test(text) ? 'doc' : undefined
  return unreadableText.test(text) ? undefined : 'csv'
}
