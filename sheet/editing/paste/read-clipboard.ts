/*
 * Turns the data of a paste or a drop into the candidates that a paste can pick from: a picture,
 * cells from markup, an image file, cells from plain text and the copy mark. The mark decides how
 * the markup is read, and a picture found in the markup rules out cells from it. A drop goes
 * through the picture steps alone.
 */
import { isRecord } from '#common/is-record.ts'
import { parseJson } from '#common/parse-json.ts'
import { type CopyMark, markType } from '../../grid/clipboard/copy-mark.ts'
import type { FontCheck } from '../../model/paste/html-cell-format.ts'
import type { CellMode } from './html-table-data-reader.ts'
import { parseClipboardHtml } from './parse-clipboard-html.ts'
import type { PastedCells } from './pasted-cells.ts'
import { readHtmlCells } from './read-html-cells.ts'
import { type PastedImage, readImage } from './read-image.ts'
import { readTextCells } from './read-text-cells.ts'

/** "transpose" swaps rows and columns. */
export type PasteKind = 'all' | 'value' | 'format' | 'transpose'

/** All that a clipboard offers at once, of which a paste takes one */
export interface PastedContent {
  readonly image?: PastedImage | undefined
  readonly cells?: PastedCells | undefined
  readonly file?: File | undefined
  readonly text?: PastedCells | undefined
  readonly mark?: CopyMark | undefined
}

const tableTags = /^(?:TABLE|CAPTION|COL|COLGROUP|TBODY|TD|TFOOT|TH|THEAD|TR)$/
/** What word processors leave in their markup */
const officeSigns =
  /<font face="Times New Roman"|class="?Mso|style="[^">]*\bmso-|[{;]\s*mso-|w:WordDocument|class="OutlineElement|id="?docs-internal-guid-/i

export function readClipboard(
  transfer: DataTransfer,
  kind: PasteKind,
  checkFont: FontCheck,
): PastedContent {
  const mark = readMark(transfer)
  const html = transfer.getData('text/html')
  const text = transfer.getData('text/plain')
  const root = html ? parseClipboardHtml(html) : null
  const image = root ? readImage(root) : undefined
  const file = findImageFile(transfer)
  // Picture and cells of the markup exclude each other, while plain text is read whatever the
  // markup gave.
  return {
    image,
    cells: root && !image ? readCells(root, kind, mark !== undefined, checkFont) : undefined,
    // Other programs add a picture of the cells that they copy.
    file: file && root && hasPicturedContent(root, html) ? undefined : file,
    text: text ? readTextCells(text) : undefined,
    mark,
  }
}

/** Only pictures can be dropped. */
export function readDropped(transfer: DataTransfer): PastedContent {
  const html = transfer.getData('text/html')
  const image = html ? readImage(parseClipboardHtml(html)) : undefined
  return { image, file: findImageFile(transfer) }
}

export function readCells(
  root: HTMLElement,
  kind: PasteKind,
  isOwn: boolean,
  checkFont: FontCheck,
): PastedCells | undefined {
  // This mode counts only for markup that came with a mark. 'format' and 'transpose' share the
  // formula mode with 'all'.
  const ownMode: CellMode = kind === 'value' ? 'orli-value' : 'orli-formula'
  return readHtmlCells(root, isOwn ? ownMode : 'text', checkFont) ?? undefined
}

function readMark(transfer: DataTransfer): CopyMark | undefined {
  const mark = parseJson(transfer.getData(markType))
  // Without a text `tid` there is no mark at all, and the markup is then read in 'text' mode.
  if (!isRecord(mark) || typeof mark.tid !== 'string') return undefined
  const { range, id, tid } = mark
  // A bad range or id is dropped alone; the mark still stands and the markup still counts as own.
  return { range: readRange(range), id: typeof id === 'string' ? id : undefined, tid }
}

function readRange(range: unknown): CopyMark['range'] {
  // `[0, 0, 4, 2]` passes, while `[0, 0, 4]` and `[0, 0, 4, '2']` give undefined.
  if (!Array.isArray(range) || range.length !== 4 || !range.every(Number.isInteger))
    return undefined
  const [top, left, bottom, right] = range
  return [top, left, bottom, right]
}

function findImageFile({ files }: DataTransfer): File | undefined {
  return [...files].find(({ type }) => type.startsWith('image/'))
}

/** Whether the markup comes from a program that copies its text or cells as a picture, too. */
function hasPicturedContent(root: HTMLElement, html: string): boolean {
  // Office markup with neither text nor a `td` has nothing that the file could repeat, so the file
  // stays.
  if (officeSigns.test(html)) return Boolean(root.textContent?.trim() || root.querySelector('td'))
  // Both ends must be table parts: a table followed by a paragraph keeps the file. A single table
  // is first and last at once.
  const [first, last] = [root.firstElementChild, root.lastElementChild]
  return Boolean(first && last && tableTags.test(first.tagName) && tableTags.test(last.tagName))
}
