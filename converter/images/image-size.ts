import { isJpegFrame } from '#common/pictures/picture-size.ts'
import { wordAt } from '#common/pictures/word-at.ts'
import type { Size } from '#common/size.ts'
import { viewOf } from '#common/view-of.ts'
import { gifStart, jpegStart, pngStart } from './image-kind.ts'

/** px of a picture as it is meant to be shown, by its own resolution; undefined for unknown kinds. */
export function imageSize(bytes: Uint8Array): Size | undefined {
  const view = viewOf(bytes)
  try {
    if (view.getUint32(0) === pngStart) return pngSize(view)
    if (view.getUint16(0) === jpegStart) return jpegSize(view)
    if (view.getUint32(0) === gifStart) {
      return { width: view.getUint16(6, true), height: view.getUint16(8, true) }
    }
    return undefined
  } catch {
    // cut short
    return undefined
  }
}

const screenResolution = 96

const scaled = (width: number, height: number, dotsPerInch: number): Size => {
  const isUsable = dotsPerInch >= 10 && dotsPerInch <= 10_000
  const scale = isUsable ? screenResolution / dotsPerInch : 1
  return { width: width * scale, height: height * scale }
}

function pngSize(view: DataView): Size {
  const [width, height] = [view.getUint32(16), view.getUint32(20)]
  let at = 8
  while (at + 12 < view.byteLength) {
    const kind = wordAt(view, at + 4)
    if (kind === 'pHYs' && view.getUint8(at + 16) === 1) {
      return scaled(width, height, view.getUint32(at + 8) * 0.0254)
    }
    if (kind === 'IDAT') break
    at += view.getUint32(at) + 12
  }
  return { width, height }
}

function jpegSize(view: DataView): Size | undefined {
  let dotsPerInch = screenResolution
  let at = 2
  while (at + 9 < view.byteLength) {
    const marker = view.getUint8(at + 1)
    if (marker === 0xe0 && wordAt(view, at + 4) === 'JFIF') {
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
