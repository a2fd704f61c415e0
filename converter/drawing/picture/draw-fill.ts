import { drawingUrl } from '#common/pictures/data-address.ts'
import type { Size } from '#common/size.ts'
import type { DrawnImages } from '../../images/image-names.ts'
import { round } from '../../round.ts'
import { type BlendedPaint, type Fill, type Gradient, isPicture, type Pattern } from '../figure.ts'
import { drawGradient } from './draw-gradient.ts'
import { drawPattern } from './draw-pattern.ts'
import { drawPicture, fillingPicture } from './draw-picture.ts'

/** The picture that shows a fill when it is stretched; undefined for a plain colour. */
export function pictureOf(
  fill: NonNullable<Fill>,
  size: Size,
  images: DrawnImages,
): string | undefined {
  if (isPicture(fill)) return fillingPicture(fill, size, images)
  return 'blend' in fill ? images.nameOfDrawing(drawFill(fill, size)) : undefined
}

/** characters; even gradients of ten colours have fewer */
const longDrawing = 2000

/**
 * Like `pictureOf`, for slides, where light text often stands on such a fill and can't be read without it. So the drawing
 * comes with the slide, as an address that holds it, rather than as a picture that is asked for later.
 */
export function pictureOnSlide(
  fill: NonNullable<Fill>,
  size: Size,
  images: DrawnImages,
): string | undefined {
  const drawing = 'blend' in fill ? drawFill(fill, size) : undefined
  if (drawing && drawing.length < longDrawing) return drawingUrl(drawing)
  return pictureOf(fill, size, images)
}

/** The engine knows plain colours only: a fill of several ones becomes a small picture. */
function drawFill({ blend }: BlendedPaint, size: Size): string {
  const width = Math.max(1, round(size.width))
  const height = Math.max(1, round(size.height))
  const paint = drawBlend(blend, { width, height }, 'p')
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" preserveAspectRatio="none"><defs>${paint}</defs><rect width="${width}" height="${height}" fill="url(#p)"/></svg>`
}

/** What fills the figure's box, to be cut out along its outline; undefined for a plain colour. */
export function drawFilling(fill: NonNullable<Fill>, box: Size, id: string): string | undefined {
  const size = { width: Math.abs(box.width), height: Math.abs(box.height) }
  if (isPicture(fill)) return drawPicture(fill, size, id)
  return 'blend' in fill
    ? `${drawBlend(fill.blend, size, id)}<rect width="${round(size.width)}" height="${round(size.height)}" fill="url(#${id})"/>`
    : undefined
}

/** The SVG element that paints with `url(#id)`, spread over a box of this size. */
export function drawBlend(blend: Gradient | Pattern, size: Size, id: string): string {
  return blend.kind === 'gradient' ? drawGradient(blend, size, id) : drawPattern(blend, id)
}
