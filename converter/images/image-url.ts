import { gunzipSync } from 'fflate'
import { dataUrl, imageTypeOf } from './data-url.ts'
import { imageKindOf } from './image-kind.ts'

/** bytes */
const maximalSize = 64 * 1024 * 1024

/** A picture as an address that every browser can show; undefined when nothing of it can be shown. */
export async function imageUrl(bytes: Uint8Array, part: string): Promise<string | undefined> {
  const image = unpacked(bytes)
  switch (imageKindOf(image)) {
    case 'emf': {
      const { emfToSvg } = await import('./metafile/emf-to-svg.ts')
      return svgUrl(emfToSvg(image))
    }
    case 'wmf': {
      const { wmfToSvg } = await import('./metafile/wmf-to-svg.ts')
      return svgUrl(wmfToSvg(image))
    }
    case 'tiff': {
      const { tiffToBmp } = await import('./tiff-to-bmp.ts')
      return dataUrl(tiffToBmp(image), 'image/bmp')
    }
    default:
      return dataUrl(image, imageTypeOf(part))
  }
}

function svgUrl(svg: string | undefined): string | undefined {
  return svg && dataUrl(new TextEncoder().encode(svg), 'image/svg+xml')
}

/** Drawings are often packed once more. The size stands at the end. */
function unpacked(bytes: Uint8Array): Uint8Array {
  if (bytes[0] !== 0x1f || bytes[1] !== 0x8b || bytes.length < 18) return bytes
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const size = view.getUint32(bytes.length - 4, true)
  if (size > maximalSize) throw new Error('The picture unpacks to too much.')
  return gunzipSync(bytes, { out: new Uint8Array(size) })
}
