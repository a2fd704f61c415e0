import type { Size } from '#common/size.ts'
import { round } from '../../round.ts'
import type { Gradient, ShareBox } from '../figure.ts'

/** The SVG element that paints with `url(#id)`, spread over a box of this size. */
export function drawGradient(gradient: Gradient, size: Size, id: string): string {
  const stops = gradient.stops
    .map(({ at, color, opacity }) => {
      const clear = opacity < 1 ? ` stop-opacity="${round(opacity)}"` : ''
      return `<stop offset="${round(at)}" stop-color="${color}"${clear}/>`
    })
    .join('')
  const { focus } = gradient
  // A level or upright line has no area, of which SVG could take shares: the places are in px.
  if (focus && !(size.width && size.height)) {
    const [across, down] = [focus.x * size.width, focus.y * size.height]
    const reach = Math.max(across, size.width - across, down, size.height - down)
    const place = `cx="${round(across)}" cy="${round(down)}" r="${round(reach)}"`
    return `<radialGradient id="${id}" gradientUnits="userSpaceOnUse" ${place}>${stops}</radialGradient>`
  }
  if (focus && gradient.isSquare) return drawFrames(focus, stops, size, id)
  if (focus && gradient.ring)
    return drawRings({ ...gradient, focus }, gradient.ring, stops, size, id)
  if (focus) {
    // From the focus to the furthest sides, as shares of the shape
    const reach = Math.max(focus.x, 1 - focus.x, focus.y, 1 - focus.y)
    const place = `cx="${focus.x}" cy="${focus.y}" r="${round(reach)}"`
    return `<radialGradient id="${id}" ${place}>${stops}</radialGradient>`
  }
  const { x, y } = gradientReach(gradient, size)
  const [cx, cy] = [size.width / 2, size.height / 2]
  const line = `x1="${round(cx - x)}" y1="${round(cy - y)}" x2="${round(cx + x)}" y2="${round(cy + y)}"`
  return `<linearGradient id="${id}" gradientUnits="userSpaceOnUse" ${line}>${stops}</linearGradient>`
}

/** Browsers differ in what they do with a focus on the outermost circle, or beyond it. */
const furthestFocus = 0.98

const noCore: Size = { width: 0, height: 0 }

/**
 * Colours in circles around a focus, which grow until the last one goes through the corners of the ring. A focus near that or
 * beyond it needs a wider last circle, as browsers take none outside.
 */
function drawRings(
  { focus, core = noCore }: Gradient & Required<Pick<Gradient, 'focus'>>,
  { left, top, right, bottom }: ShareBox,
  stops: string,
  { width, height }: Size,
  id: string,
): string {
  const ring = Math.hypot((right - left) * width, (bottom - top) * height) / 2
  const middle = { x: ((left + right) / 2) * width, y: ((top + bottom) / 2) * height }
  // From the middle of the ring to the focus
  const [across, down] = [focus.x * width - middle.x, focus.y * height - middle.y]
  const far = Math.hypot(across, down) || 1
  const inner = Math.min(ring / 2, Math.hypot(core.width * width, core.height * height) / 2)
  const isWithin = focus.x >= left && focus.x <= right && focus.y >= top && focus.y <= bottom
  const shift = isWithin ? shiftAround(far + inner, ring) : 0
  const radius = Math.hypot(ring, shift)
  const [x, y] = [middle.x + (across / far) * shift, middle.y + (down / far) * shift]
  // The share of that way at which the focus is from the last circle's middle: as far as browsers take it
  const reach = Math.min(far - shift, furthestFocus * radius - inner) / far
  const place = `cx="${round(x)}" cy="${round(y)}" r="${round(radius)}" fx="${round(x + across * reach)}" fy="${round(y + down * reach)}"${inner ? ` fr="${round(inner)}"` : ''}`
  return `<radialGradient id="${id}" gradientUnits="userSpaceOnUse" ${place}>${stops}</radialGradient>`
}

/**
 * How far a circle has to be moved, and grow, to hold what reaches `far` from its middle. It still goes through its outermost
 * points at both sides.
 */
function shiftAround(far: number, radius: number): number {
  // The smaller solution of far - shift = furthestFocus * the new radius, which is √(radius² + shift²)
  const rest = 1 - furthestFocus ** 2
  const excess = far ** 2 - (furthestFocus * radius) ** 2
  return excess > 0 ? (far - Math.sqrt(Math.max(0, far ** 2 - rest * excess))) / rest : 0
}

/** From the middle of the gradient's line to its end. The first and the last colour just reach the corners. */
function gradientReach({ deg, isScaled }: Gradient, { width, height }: Size) {
  const written = (deg * Math.PI) / 180
  const angle = isScaled
    ? Math.atan2(Math.sin(written) * height, Math.cos(written) * width)
    : written
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  const half = (Math.abs(cos) * width + Math.abs(sin) * height) / 2
  return { x: cos * half, y: sin * half }
}

/** Colours that run from a point to all four sides, each within the triangle between the point and its side. */
function drawFrames(
  focus: NonNullable<Gradient['focus']>,
  stops: string,
  { width, height }: Size,
  id: string,
): string {
  const [right, bottom] = [round(width), round(height)]
  const [x, y] = [round(focus.x * width), round(focus.y * height)]
  const run = (at: string, place: string) =>
    `<linearGradient id="${id}${at}" gradientUnits="userSpaceOnUse" ${place}>${stops}</linearGradient>`
  const fill = (at: string, path: string) => `<path d="${path}" fill="url(#${id}${at})"/>`
  const runs = [
    run('l', `x1="${x}" y1="0" x2="0" y2="0"`),
    run('r', `x1="${x}" y1="0" x2="${right}" y2="0"`),
    run('t', `x1="0" y1="${y}" x2="0" y2="0"`),
    run('b', `x1="0" y1="${y}" x2="0" y2="${bottom}"`),
  ]
  // The parts above and below overlap those at the sides, so that nothing shows through where they meet.
  const parts = [
    x > 0 ? fill('l', `M0 0H${x}V${bottom}H0Z`) : '',
    x < right ? fill('r', `M${x} 0H${right}V${bottom}H${x}Z`) : '',
    y > 0 ? fill('t', `M0 0H${right}L${x} ${y}Z`) : '',
    y < bottom ? fill('b', `M0 ${bottom}H${right}L${x} ${y}Z`) : '',
  ]
  return `${runs.join('')}<pattern id="${id}" width="${right}" height="${bottom}" patternUnits="userSpaceOnUse">${parts.join('')}</pattern>`
}
