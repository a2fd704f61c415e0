import { pxPerInch } from '#common/css-units.ts'
import { isJpegFrame, pictureSize } from '#common/pictures/picture-size.ts'
import { pngChunks } from '#common/pictures/png-chunks.ts'
import { wordAt } from '#common/pictures/word-at.ts'
import type { Size } from '#common/size.ts'
import { lengthOf } from '#common/svg/lengths.ts'
import { numbersIn } from '#common/svg/numbers-in.ts'
import { viewOf } from '#common/view-of.ts'
import { bmpField } from './bmp.ts'
import { usualHeader } from './bmp-header.ts'
import {
  bmpStart,
  gifStart,
  imageKindOf,
  isSvg,
  jpegStart,
  placeableKey,
  pngStart,
} from './image-kind.ts'

/**
 * px of a picture as it is meant to be shown: by its own resolution, or point by point where it has none. Undefined where its
 * size can't be read, or either side is 0.
 */
export function imageSize(bytes: Uint8Array): Size | undefined {
  const size = storedSize(bytes)
  return size && size.width > 0 && size.height > 0 ? size : undefined
}

function storedSize(bytes: Uint8Array): Size | undefined {
  const view = viewOf(bytes)
  try {
    if (view.getUint32(0) === pngStart) return pngSize(view)
    if (view.getUint16(0) === jpegStart) return jpegSize(view)
    if (view.getUint32(0) === gifStart) {
      return { width: view.getUint16(6, true), height: view.getUint16(8, true) }
    }
    if (view.getUint16(0) === bmpStart) return bmpSize(bytes, view)
    if (isSvg(bytes)) return svgSize(bytes)
    const kind = imageKindOf(bytes)
    if (kind === 'emf') return emfSize(view)
    return kind === 'wmf' ? wmfSize(view) : undefined
  } catch {
    // cut short
    return undefined
  }
}

const metersPerInch = 0.0254

/** By mistake, some pictures have resolutions that no device has: they are shown point by point. */
const scaled = (width: number, height: number, dotsPerInch: number): Size => {
  const isUsable = dotsPerInch >= 10 && dotsPerInch <= 10_000
  const scale = isUsable ? pxPerInch / dotsPerInch : 1
  return { width: width * scale, height: height * scale }
}

function pngSize(view: DataView): Size {
  const [width, height] = [view.getUint32(16), view.getUint32(20)]
  for (const { name, start } of pngChunks(view)) {
    const isInMeters = name === 'pHYs' && view.getUint8(start + 8) === 1
    if (isInMeters) return scaled(width, height, view.getUint32(start) * metersPerInch)
    if (name === 'IDAT') break
  }
  return { width, height }
}

function jpegSize(view: DataView): Size | undefined {
  let dotsPerInch = pxPerInch
  let at = 2
  while (at + 9 < view.byteLength) {
    const marker = view.getUint8(at + 1)
    // Spare bytes may stand before a part.
    if (view.getUint8(at) !== 0xff || marker === 0xff) {
      at += 1
      continue
    }
    if (marker === 0xe0 && wordAt(view, at + 4) === 'JFIF') {
      // 1 for inches, 2 for centimetres; 0 where the numbers only say how wide points are for their height
      const unit = view.getUint8(at + 11)
      const density = view.getUint16(at + 12)
      if (unit) dotsPerInch = unit === 2 ? density * 2.54 : density
    }
    if (isJpegFrame(marker))
      return scaled(view.getUint16(at + 7), view.getUint16(at + 5), dotsPerInch)
    at += 2 + view.getUint16(at + 2)
  }
  return undefined
}

function bmpSize(bytes: Uint8Array, view: DataView): Size | undefined {
  const points = pictureSize(bytes)
  if (!points) return undefined
  const isLong = view.getUint32(bmpField.headerLength, true) >= usualHeader
  const dotsPerMeter = isLong ? view.getUint32(bmpField.dotsPerMeter, true) : 0
  return scaled(points.width, points.height, dotsPerMeter * metersPerInch)
}

/** bytes up to the end of a drawing's first tag, which may name many programs */
const longestStart = 10_000

/** What says no size of its own, or only a share of its place, is as large as what it shows. */
function svgSize(bytes: Uint8Array): Size | undefined {
  const start = new TextDecoder().decode(bytes.subarray(0, longestStart))
  const tag = /<(?:\w+:)?svg(\s[^>]*)>/.exec(start)?.[1] ?? ''
  const attributeOf = (name: string) =>
    new RegExp(`\\s${name}\\s*=\\s*["']([^"']*)`).exec(tag)?.[1] ?? ''
  const [, , ...view] = numbersIn(attributeOf('viewBox'))
  const [width = 0, height = 0] = ['width', 'height'].map(
    (name, index) => lengthOf(attributeOf(name)) || view[index],
  )
  return { width, height }
}

/** By the frame of the drawing, in hundredths of a millimetre. */
function emfSize(view: DataView): Size {
  const between = (from: number, to: number) => view.getInt32(to, true) - view.getInt32(from, true)
  return metafileSize(between(24, 32), between(28, 36), 2540)
}

/** Only the header that most have before their own says it. */
function wmfSize(view: DataView): Size | undefined {
  if (view.getUint32(0, true) !== placeableKey) return undefined
  const between = (from: number, to: number) => view.getInt16(to, true) - view.getInt16(from, true)
  const unitsPerInch = view.getUint16(14, true) || pxPerInch
  return metafileSize(between(6, 10), between(8, 12), unitsPerInch)
}

/** `across` and `down` may lead to the left or up. */
function metafileSize(across: number, down: number, unitsPerInch: number): Size {
  return {
    width: (Math.abs(across) / unitsPerInch) * pxPerInch,
    height: (Math.abs(down) / unitsPerInch) * pxPerInch,
  }
}
