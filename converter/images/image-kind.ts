import { viewOf } from '#common/view-of.ts'

/** How the pictures begin that browsers show themselves, read from the left: "‰PNG", "GIF8" and the mark of photos */
export const pngStart = 0x8950_4e47
export const gifStart = 0x4749_4638
export const jpegStart = 0xffd8
/** "BM" */
export const bmpStart = 0x424d

/** What begins the header that most old metafiles have before their own. */
export const placeableKey = 0x9ac6_cdd7

const enhancedSignature = 0x464d_4520
/** stands behind the length and the frame of a drawing */
const pictSignature = 0x0011_02ff
const tiffSignatures = [0x002a_4949, 0x2a00_4d4d]

/**
 * The kinds that browsers can't show, told by their first bytes, because files name them wrongly now
 * and then.
 */
export function imageKindOf(bytes: Uint8Array): 'emf' | 'wmf' | 'pict' | 'tiff' | undefined {
  // The signature that stands furthest from the start ends at 44.
  if (bytes.length < 44) return undefined
  const view = viewOf(bytes)
  const first = view.getUint32(0, true)
  if (tiffSignatures.includes(first)) return 'tiff'
  if (first === 1 && view.getUint32(40, true) === enhancedSignature) return 'emf'
  // In memory or on disk, with a header of nine words
  if (first === placeableKey || first === 0x0009_0001 || first === 0x0009_0002) return 'wmf'
  return pictStart(bytes) === undefined ? undefined : 'pict'
}

/** bytes up to the first element of a drawing, with the comments before it */
const longestProlog = 2000
const openBracket = 0x3c

/** Told by the contents: programs store drawings under the endings of other pictures, too. */
export function isSvg(bytes: Uint8Array): boolean {
  // behind a byte order mark
  const start = bytes[0] === 0xef ? 3 : 0
  if (bytes[start] !== openBracket) return false
  return /<(?:\w+:)?svg[\s>]/.test(new TextDecoder().decode(bytes.subarray(start, longestProlog)))
}

/** Where a drawing of older Macs begins: on disk 512 bytes may stand before it. */
export function pictStart(bytes: Uint8Array): number | undefined {
  const view = viewOf(bytes)
  return [0, 512].find(
    start => start + 14 <= bytes.length && view.getUint32(start + 10) === pictSignature,
  )
}
