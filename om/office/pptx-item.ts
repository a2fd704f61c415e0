import { officeEndings } from '#common/office-endings.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import { OfficeItem } from './office-item.ts'
import { officeWorker } from './worker-client.ts'

export class PptxItem extends OfficeItem {
  static override readonly type = ItemType.PPTX
  static override readonly previewableSize = 100 * 1024 * 1024
  static override readonly previewableExtensions = officeEndings('pptx')

  readonly #imageUrls = new Map<string, Promise<string | undefined>>()

  /**
   * The address of a file rather than one that holds it all: decks are full of photos, and every slide
   * repeats the addresses of its master's pictures.
   */
  override getImageHandler(name: string): Promise<string | undefined> {
    let url = this.#imageUrls.get(name)
    if (!url) {
      url = this.#createImageUrl(name)
      this.#imageUrls.set(name, url)
    }
    return url
  }

  async #createImageUrl(name: string): Promise<string | undefined> {
    const { storagePath } = this
    if (storagePath === undefined) return undefined
    const image = await officeWorker.getImage(storagePath, name)
    // The item may have been closed meanwhile, and nobody would free the address.
    return image && this.storagePath === storagePath ? URL.createObjectURL(image) : undefined
  }

  override destroy(): void {
    super.destroy()
    for (const url of this.#imageUrls.values()) void url.then(revoke, () => {})
    this.#imageUrls.clear()
  }
}

function revoke(url: string | undefined): void {
  if (url) URL.revokeObjectURL(url)
}
