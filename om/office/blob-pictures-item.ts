import { OfficeItem } from './office-item.ts'
import { officeWorker } from './worker-client.ts'

/**
 * Gives its pictures `blob:` addresses rather than `data:` ones: the page stands still over the long addresses of large
 * pictures, and every slide repeats those of its master's.
 */
export class BlobPicturesItem extends OfficeItem {
  readonly #imageUrls = new Map<string, Promise<string | undefined>>()

  override async getImageHandler(name: string): Promise<string | undefined> {
    const { storagePath } = this
    if (storagePath === undefined) return undefined
    let url = this.#imageUrls.get(name)
    if (!url) {
      url = this.#createImageUrl(storagePath, name)
      this.#imageUrls.set(name, url)
    }
    return url
  }

  protected override keepPictures(pictures: ReadonlyMap<string, Blob>): void {
    for (const [name, image] of pictures) {
      this.#imageUrls.set(name, Promise.resolve(URL.createObjectURL(image)))
    }
  }

  async #createImageUrl(storagePath: string, name: string): Promise<string | undefined> {
    const image = await officeWorker.getImage(storagePath, name)
    // The item may have been closed meanwhile: nobody needs an address any more.
    return image && this.storagePath === storagePath ? URL.createObjectURL(image) : undefined
  }

  override destroy(): void {
    super.destroy()
    for (const url of this.#imageUrls.values()) {
      url.then(revoke, () => {
        // The picture never came, and has no address.
      })
    }
    this.#imageUrls.clear()
  }
}

function revoke(url: string | undefined): void {
  if (url) URL.revokeObjectURL(url)
}
