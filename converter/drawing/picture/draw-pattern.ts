import { round } from '../../round.ts'
import type { PaintColor } from '../color/paint-color.ts'
import type { Hatch, Pattern } from '../figure.ts'

/** The SVG element that paints with `url(#id)`. */
export function drawPattern(pattern: Pattern, id: string): string {
  const { name, ink, ground, hatch } = pattern
  if (hatch) return drawHatch(pattern, hatch, id)
  const { side, path, dots } = patternOf(name)
  const front = dots
    ? `<path d="${path}" fill="${ink.color}" fill-opacity="${round(ink.opacity)}"/>`
    : drawLines(path, ink, lineWidth(name))
  return drawTile(id, side, ground, front)
}

/** The tile is as wide as the lines are apart, and turned with them. */
function drawHatch({ ink, ground }: Pattern, { distance, deg, directions }: Hatch, id: string) {
  const [side, half] = [round(distance), round(distance / 2)]
  const across = directions > 1 ? `M${half} 0V${side}` : ''
  const path = `M0 ${half}H${side}${across}${directions > 2 ? diagonal(side, true) : ''}`
  const width = deg % 90 ? slantedHairline : hairline
  const turn = ` patternTransform="rotate(${round(deg)})"`
  return drawTile(id, side, ground, drawLines(path, ink, width), turn)
}

const drawLines = (path: string, ink: PaintColor, width: number) =>
  `<path d="${path}" fill="none" stroke="${ink.color}" stroke-opacity="${round(ink.opacity)}" stroke-width="${width}"/>`

function drawTile(id: string, side: number, ground: PaintColor, front: string, turn = ''): string {
  const back = `<rect width="${side}" height="${side}" fill="${ground.color}" fill-opacity="${round(ground.opacity)}"/>`
  return `<pattern id="${id}" width="${side}" height="${side}" patternUnits="userSpaceOnUse"${turn}>${back}${front}</pattern>`
}

/** px */
const hairline = 1
/** px. Office programs draw these paler than level and upright ones. */
const slantedHairline = 0.4

/** px; "dk" begins the names of patterns with dark lines, "wd" those with wide ones. */
function lineWidth(name: string): number {
  if (name.startsWith('dk')) return 2
  return name.startsWith('wd') ? 3 : hairline
}

/**
 * px; the tiles of office programs are eight dots wide. Bricks, waves and other pictures are drawn as the grid or the
 * diagonals that they resemble.
 */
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
  if (/diag|zigzag|wave|shingle|dmnd|check/i.test(name)) {
    return { side, path: diagonal(side, true) + diagonal(side, false) }
  }
  return dotted(0.25)
}

/** A diagonal that begins and ends beyond the tile, so that it goes on in the next one. */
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
