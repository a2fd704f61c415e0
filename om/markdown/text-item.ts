import { decodeText, detectCharset } from '#common/charset.ts'
import { PaperItem } from '#om/framework/previewable-item.ts'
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

  /** As plain text, which every browser shows; servers seldom name the character set. */
  override async openTabWith(content: Blob | string): Promise<Window | null> {
    if (typeof content === 'string') return super.openTabWith(content)
    const { charsetName } = await this.getTextData(content)
    return super.openTabWith(new Blob([content], { type: `text/plain;charset=${charsetName}` }))
  }

  protected override async _handlePreview(): Promise<TextData | null> {
    const blob = await this.fetchPreview()
    return blob && this.getTextData(blob)
  }
}
