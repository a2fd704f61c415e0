import { decodeText, detectCharset } from '#common/charsets/charset.ts'
import { isPageInstead } from '#common/files/is-page-instead.ts'
import { PaperItem } from '#om/framework/previewable-item.ts'
import { recogniseFile } from '#om/framework/recognise-file.ts'
import { ItemType } from '#om/shell/types/item-type.ts'

export interface TextData {
  /** the file's bytes */
  readonly uArray: Uint8Array
  readonly charsetName: string
  readonly text: string
}

/** A file that is shown by its text. */
export class TextItem extends PaperItem {
  static override readonly type: ItemType = ItemType.TEXT
  static override readonly previewableSize = 8 * 1024 * 1024

  async getTextData(blob: Blob): Promise<TextData> {
    const uArray = new Uint8Array(await blob.arrayBuffer())
    const charsetName = detectCharset(uArray)
    return { uArray, charsetName, text: decodeText(charsetName, uArray) }
  }

  /** As plain text, which every browser shows, in a character set that every browser knows. */
  override async openTabWith(content: Blob | string): Promise<Window | null> {
    if (typeof content === 'string') return super.openTabWith(content)
    const { text } = await this.getTextData(content)
    return super.openTabWith(new Blob([text], { type: 'text/plain;charset=utf-8' }))
  }

  protected override async _handlePreview(): Promise<TextData | null> {
    const blob = await this.fetchPreview()
    if (!blob) return null
    const [data, found, isPage] = await Promise.all([
      this.getTextData(blob),
      recogniseFile(blob, this.getFileExt()),
      isPageInstead(blob, this.getFileExt()),
    ])
    this.found = found
    return !found && !isPage && isText(data) ? data : null
  }
}

/** Characters at the beginning of a file that tell whether it is a text */
const sampleLength = 4096
/** Share of control characters in them. Pictures, programs and packed files have more, and no text has as many. */
const mostControls = 0.05

function isText({ uArray: [first, second], text }: TextData): boolean {
  // The mark of UTF-16. A text in UTF-32 begins with it, too, and would fail below: half of its characters read as zeros.
  if (first === 0xff && second === 0xfe) return true
  const start = text.slice(0, sampleLength)
  let controlCount = 0
  for (let index = 0; index < start.length; index++) {
    if (isControl(start.charCodeAt(index))) controlCount += 1
  }
  return controlCount <= start.length * mostControls
}

/** Neither white space nor what logs have for a terminal: bells, steps back and the beginnings of colours */
const isControl = (code: number) => code < 7 || (code > 13 && code < 32 && code !== 27)
