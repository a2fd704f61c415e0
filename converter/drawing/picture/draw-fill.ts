import type { DrawnImages } from '../../container/office-package.ts'
import { round } from '../../round.ts'
import { type BlendedPaint, type Fill, type Gradient, isPicture, type Pattern } from '../figure.ts'
import { fillingPicture } from './draw-picture.ts'

interface Size {
  readonly width: number
  readonly height: number
}

/** The picture that shows a fill when it is stretched; undefined for a plain colour. */
export function pictureOf(
  fill: NonNullable<Fill>,
  size: Size,
  images: DrawnImages,
): string | undefined {
  if (isPicture(fill)) return fillingPicture(fill, size, images)
  return 'blend' in fill ? drawFill(fill, size, images) : undefined
}

/** The engine knows plain colours only: a fill of several ones becomes a small picture. */
function drawFill({ blend }: BlendedPaint, size: Size, images: DrawnImages): string {
  const width = Math.max(1, round(size.width))
  const height = Math.max(1, round(size.height))
  const paint = drawBlend(blend, { width, height }, 'p')
  return images.nameOfDrawing(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" preserveAspectRatio="none"><defs>${paint}</defs><rect width="${width}" height="${height}" fill="url(#p)"/></svg>`,
  )
}

/** The SVG element that paints with `url(#id)`, spread over a box of this size. */
export function drawBlend(blend: Gradient | Pattern, size: Size, id: string): string {
  return blend.kind === 'gradient' ? drawGradient(blend, size, id) : drawPattern(blend, id)
}

function drawGradient(gradient: Gradient, size: Size, id: string): string {
  const stops = gradient.stops
    .map(({ at, color, opacity }) => {
      const clear = opacity < 1 ? ` stop-opacity="${round(opacity)}"` : ''
      return `<stop offset="${round(at)}" stop-color="${color}"${clear}/>`
    })
    .join('')
  const { focus } = gradient
  if (focus) {
    // From the focus to the furthest sides, as shares of the shape
    const across = Math.max(focus.x, 1 - focus.x)
    const down = Math.max(focus.y, 1 - focus.y)
    if (!gradient.isRound) {
      const place = `cx="${focus.x}" cy="${focus.y}" r="${round(Math.max(across, down))}"`
      return `<radialGradient id="${id}" ${place}>${stops}</radialGradient>`
    }
    const reach = Math.hypot(across * size.width, down * size.height)
    const place = `cx="${round(focus.x * size.width)}" cy="${round(focus.y * size.height)}" r="${round(reach)}"`
    return `<radialGradient id="${id}" gradientUnits="userSpaceOnUse" ${place}>${stops}</radialGradient>`
  }
  const { x, y } = gradientReach(gradient, size)
  const [cx, cy] = [size.width / 2, size.height / 2]
  const line = `x1="${round(cx - x)}" y1="${round(cy - y)}" x2="${round(cx + x)}" y2="${round(cy + y)}"`
  return `<linearGradient id="${id}" gradientUnits="userSpaceOnUse" ${line}>${stops}</linearGradient>`
}

/** From the middle to the end: the first and the last colour just reach the corners. */
function gradientReach({ deg, isScaled }: Gradient, { width, height }: Size) {
  const written = (deg * Math.PI) / 180
  const angle = isScaled
    ? Math.atan2(Math.sin(written) * height, Math.cos(written) * width)
    : written
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  const half = (Math.abs(cos) * width + Math.abs(sin) * height) / 2
  return { x: cos * half, y: sin * half }
}

function drawPattern({ name, ink, ground }: Pattern, id: string): string {
  const { side, path, dots } = patternOf(name)
  const back = `<rect width="${side}" height="${side}" fill="${ground.color}" fill-opacity="${round(ground.opacity)}"/>`
  const color = `"${ink.color}" ${dots ? 'fill' : 'stroke'}-opacity="${round(ink.opacity)}"`
  const front = dots
    ? `<path d="${path}" fill=${color}/>`
    : `<path d="${path}" fill="none" stroke=${color} stroke-width="${lineWidth(name)}"/>`
  return `<pattern id="${id}" width="${side}" height="${side}" patternUnits="userSpaceOnUse">${back}${front}</pattern>`
}

const lineWidth = (name: string) => (name.startsWith('dk') ? 2 : name.startsWith('wd') ? 3 : 1)

/** px; the tiles of office programs are eight dots wide. */
function patternOf(name: string): { side: number; path: string; dots?: boolean } {
  const percent = Number(/^pct(\d+)$/.exec(name)?.[1])
  if (percent) return dotted(percent / 100)
  const kind = name.replace(/^(?:dk|lt|wd|nar|sm|lg|dash)/, '').toLowerCase()
  const side = /^(?:lt|dk|nar|sm)/.test(name) ? 4 : 8
  const half = side / 2
  if (kind.startsWith('updiag')) return { side, path: diagonal(side, true) }
  if (kind.startsWith('dndiag')) return { side, path: diagonal(side, false) }
  if (kind.startsWith('horz')) return { side, path: `M0 ${half}H${side}` }
  if (kind.startsWith('vert')) return { side, path: `M${half} 0V${side}` }
  if (/^(?:grid|cross|brick|plaid|trellis|weave)/.test(kind)) {
    return { side, path: `M0 ${half}H${side}M${half} 0V${side}` }
  }
  if (/diag|zigzag|wave|shingle|diamond|check/i.test(name)) {
    return { side, path: diagonal(side, true) + diagonal(side, false) }
  }
  return dotted(0.25)
}

/** One that begins and ends beyond the tile, so that the next one goes on. */
function diagonal(side: number, rises: boolean): string {
  const part = (shift: number) =>
    rises
      ? `M${shift - 1} ${side + 1}L${shift + side + 1} -1`
      : `M${shift - 1} -1L${shift + side + 1} ${side + 1}`
  return part(-side) + part(0) + part(side)
}

/** The dots of a tile in an order that keeps them apart. */
const order = [0, 10, 2, 8, 5, 15, 7, 13, 1, 11, 3, 9, 4, 14, 6, 12]

function dotted(share: number) {
  const count = Math.max(1, Math.round(share * 16))
  const path = order
    .slice(0, count)
    .map(at => `M${at % 4} ${Math.floor(at / 4)}h1v1h-1z`)
    .join('')
  return { side: 4, path, dots: true }
}
