import { readDataUrl } from '#common/data-address.ts'
import { dataUrl } from '../data-url.ts'
import { fitPicture } from '../fit-picture.ts'

/** Characters. Browsers read a shorter address in less time than packing takes. */
const longAddress = 400_000

/**
 * Metafiles bring their bitmaps unpacked, and some bring each twice. Every point would go through several texts on
 * its way to the page, which takes seconds for a large one.
 */
export async function packBitmaps(svg: string): Promise<string> {
  const packed = new Map<string, string>()
  const parts = svg.split(/(?<=href=")(data:image\/bmp;[^"]*)/)
  for (const [at, part] of parts.entries()) {
    if (at % 2 === 0 || part.length < longAddress) continue
    const address = packed.get(part) ?? (await packedAddress(part))
    packed.set(part, address)
    parts[at] = address
  }
  return packed.size > 0 ? parts.join('') : svg
}

async function packedAddress(address: string): Promise<string> {
  const bitmap = readDataUrl(address)
  const image = bitmap && (await fitPicture(bitmap))
  return image ? dataUrl(image.bytes, image.type) : address
}
