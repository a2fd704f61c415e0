import { gunzipSync } from 'fflate'
import { drawTooLarge } from '#common/pictures/draw-too-large.ts'
import { PictureBudget } from '#common/pictures/picture-budget.ts'
import { pictureSize } from '#common/pictures/picture-size.ts'
import { isLarge } from '#common/pictures/surplus-points.ts'
import { viewOf } from '#common/view-of.ts'
import { withFittedFonts } from '../fonts/drawing-fonts.ts'
import type { BrowserImage } from './browser-image.ts'
import { imageKindOf, isSvg } from './image-kind.ts'
import { imageTypeOf } from './image-type.ts'
import type { FinishedDrawing } from './metafile/svg-drawing.ts'
import { mostPictureBytes } from './most-picture-bytes.ts'

interface PictureFile {
  readonly budget: PictureBudget
  /** Bytes that the picture takes in the file */
  readonly byteCount: number
}

/** Undefined when nothing of the picture can be shown. */
export async function shownImage(
  bytes: Uint8Array,
  part: string,
  { budget, byteCount }: PictureFile = { budget: new PictureBudget(), byteCount: bytes.length },
): Promise<BrowserImage | undefined> {
  const image = unpacked(bytes)
  const tooLarge = budget.refuse(part, image, byteCount)
  if (tooLarge) return svgImage(drawTooLarge(tooLarge))
  const name = `The picture "${part}"`
  switch (imageKindOf(image)) {
    case 'emf': {
      const { emfToSvg } = await import('./metafile/emf-to-svg.ts')
      return drawnImage(emfToSvg(image), name)
    }
    case 'wmf': {
      const { enhancedCopy } = await import('./metafile/enhanced-copy.ts')
      const copy = enhancedCopy(image)
      const better = copy && (await import('./metafile/emf-to-svg.ts')).emfToSvg(copy)
      const { wmfToSvg } = await import('./metafile/wmf-to-svg.ts')
      return drawnImage(better ?? wmfToSvg(image), name)
    }
    case 'pict': {
      const { pictToSvg } = await import('./metafile/pict-to-svg.ts')
      return drawnImage(pictToSvg(image), name)
    }
    case 'tiff': {
      const { readTiff } = await import('./read-tiff.ts')
      const size = pictureSize(image)
      return (await readTiff(image)) ?? svgImage(size && drawTooLarge(size))
    }
    default: {
      const type = isSvg(image) ? 'image/svg+xml' : imageTypeOf(part)
      if (type !== 'image/svg+xml') return fitted({ bytes: image, type }, byteCount)
      const { redrawSvg } = await import('#common/svg/redraw-svg.ts')
      const drawing = redrawSvg(image, name)
      if (!drawing || !budget.spend(part, drawing.pointCount, byteCount)) return undefined
      return svgImage(drawing.text)
    }
  }
}

async function fitted(image: BrowserImage, byteCount: number): Promise<BrowserImage> {
  const size = pictureSize(image.bytes)
  if (!size || !isLarge(size, byteCount)) return image
  const { fitPicture } = await import('./fit-picture.ts')
  return (await fitPicture(image, { byteCount })) ?? image
}

/** Characters, without pictures. Whatever metafiles draw with fewer takes browsers little time. */
const longDrawing = 300_000

/**
 * A drawing as SVG or, where a page would stand still over that (`redrawSvg`), painted here. Undefined where `paintShapes`
 * can't do that, or not in time, as for a polygon that crosses itself very often.
 */
async function drawnImage(
  drawing: FinishedDrawing | undefined,
  name: string,
): Promise<BrowserImage | undefined> {
  if (!drawing) return undefined
  const image = svgImage(await withBitmaps(drawing))
  const { length } = drawing.svg.replace(/"data:[^"]*"/g, '')
  if (length + drawing.repeatedLength < longDrawing) return image
  const { redrawSvg } = await import('#common/svg/redraw-svg.ts')
  let problem: string | undefined
  const report = (text: string) => {
    problem = text
  }
  // Only asked whether the drawing takes too long: its text was written here, so it is safe as it is.
  if (!image || redrawSvg(image.bytes, name, report)) return image
  const { paintShapes } = await import('./paint-shapes.ts')
  const painted = await paintShapes(image.bytes)
  if (!painted) console.warn(problem)
  return painted
}

async function withBitmaps(drawing: FinishedDrawing): Promise<string> {
  if (drawing.bitmaps.size === 0) return drawing.svg
  const { packBitmaps } = await import('./metafile/pack-bitmaps.ts')
  return packBitmaps(drawing)
}

export function svgImage(svg: string | undefined): BrowserImage | undefined {
  if (!svg) return undefined
  return { bytes: new TextEncoder().encode(withFittedFonts(svg)), type: 'image/svg+xml' }
}

/** bytes around what is packed */
const leastPacked = 18

/** Drawings are often packed once more (gzip). Their unpacked size stands at the end. */
function unpacked(bytes: Uint8Array): Uint8Array {
  if (bytes[0] !== 0x1f || bytes[1] !== 0x8b || bytes.length < leastPacked) return bytes
  const view = viewOf(bytes)
  const size = view.getUint32(bytes.length - 4, true)
  if (size > mostPictureBytes) throw new Error('The picture unpacks to too much.')
  return gunzipSync(bytes, { out: new Uint8Array(size) })
}
