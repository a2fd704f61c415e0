import { formatOfEnding } from '#common/files/office-endings.ts'
import { openPackage } from './container/open-package.ts'
import { ReadingBudget } from './container/reading-budget.ts'
import type { StreamFile } from './container/stream-file.ts'
import { isOdf } from './odf/is-odf.ts'
import type { ReadPart } from './reading.ts'
import { isLongText } from './text-top.ts'

/**
 * Bytes of XML. The top of a spreadsheet is some rows without charts, which takes next to nothing, and the rest may have
 * a chart for every few cells.
 */
const longSheets = 64 * 1024

/**
 * The top of a large file in an open format, which takes long to become a modern one. Undefined where there is nothing
 * to show ahead.
 */
export async function readOpenTop(
  content: Uint8Array | StreamFile,
  extension: string,
  reportWork?: () => void,
): Promise<ReadPart | undefined> {
  const named = formatOfEnding(extension)
  if (named?.format !== 'open' || !(content instanceof Uint8Array) || !isOdf(content)) {
    return undefined
  }
  const file = openPackage(content, new ReadingBudget(reportWork))
  if (!isLongText(file, named.kind === 'xlsx' ? longSheets : undefined)) return undefined
  const [{ readTop }] = await Promise.all([
    import('./odf/read-top.ts'),
    file.unpackAhead(file.mainPart),
  ])
  return readTop(file, named.kind)
}
