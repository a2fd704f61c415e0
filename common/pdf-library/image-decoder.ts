// Loads before the PDF library's worker. WebKit has no `ImageDecoder`, and without one the library unpacks photos by
// itself, which takes seconds for a scanned page.
import { addMissing } from '../compatibility.ts'

interface PackedImage {
  readonly data: BlobPart
  readonly type: string
  readonly desiredWidth?: number
  readonly desiredHeight?: number
}

/** As much of it as the library uses. */
class BitmapDecoder {
  static async isTypeSupported(type: string): Promise<boolean> {
    return type === 'image/jpeg'
  }

  constructor(private readonly image: PackedImage) {}

  async decode(): Promise<{ image: ImageBitmap }> {
    const { data, type, desiredWidth, desiredHeight } = this.image
    const image = await createImageBitmap(new Blob([data], { type }), {
      // The file says what the colours are, not the photo in it.
      colorSpaceConversion: 'none',
      ...(desiredWidth && { resizeWidth: desiredWidth, resizeHeight: desiredHeight }),
    })
    return { image }
  }

  close(): void {}
}

addMissing(globalThis, { ImageDecoder: BitmapDecoder })
