import { readDataUrl } from '#common/data-address.ts'
import { dataUrl } from '../data-url.ts'
import { fitPicture } from '../fit-picture.ts'

/**
 * Metafiles bring their bitmaps unpacked, and some bring each twice. Every point would go through several texts on
 * its way to the page, which takes seconds for a large one. Those with a shorter address than `least` stay as they are.
 */
export async function packBitmaps(svg: string, least: number): Promise<string> {
  const packed = new Map<string, string>()
  const parts = svg.split(/(?<=href=")(data:image\/bmp;[^"]*)/)
  for (const [at, part] of parts.entries()) {
    if (at % 2 === 0 || part.length < least) continue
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
