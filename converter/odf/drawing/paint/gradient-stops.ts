import { parseHex, toHex, toShare } from '../../../drawing/color/paint-color.ts'
import { mostStops } from '../../../drawing/drawing-limits.ts'
import { childrenNamed, type XmlElement } from '../../../xml/xml-element.ts'
import { readColor, readShare } from '../../lengths.ts'

/** How opaque a shape is. Where that changes across it, `element` says how, written like a gradient. */
export interface Opacity {
  readonly start: number
  readonly end: number
  readonly element?: XmlElement
}

export interface Stop {
  /** 0 to 1 over the shape as modern files count it, or over the gradient */
  readonly at: number
  /** "rrggbb" */
  readonly color: string
  readonly opacity: number
}

/**
 * Stops from 0 to 1, moved to between two places. They stay in order also where the gradient runs backwards: of two at the
 * same place, which make a hard edge, the other one comes first then.
 */
export function spread(stops: readonly Stop[], from: number, to: number): Stop[] {
  const moved = stops.map(stop => ({ ...stop, at: from + stop.at * (to - from) }))
  return from > to ? moved.reverse() : moved
}

/** What is seen at a place between stops, which stand in order. */
export function mixedAt(stops: readonly Stop[], at: number): Stop {
  const next = stops.find(stop => stop.at >= at) ?? stops.at(-1)!
  const last = stops.findLast(stop => stop.at <= at) ?? stops[0]!
  const share = next.at === last.at ? 0 : toShare((at - last.at) / (next.at - last.at))
  const mix = (from: number, to: number) => from + (to - from) * share
  const to = parseHex(`#${next.color}`)
  const [red, green, blue] = parseHex(`#${last.color}`).map((from, part) => mix(from, to[part]!))
  const color = toHex([red!, green!, blue!]).slice(1)
  return { at, color, opacity: mix(last.opacity, next.opacity) }
}

/** In order. Their places count from the gradient's start to its end. */
export function readStops(
  gradient: XmlElement | undefined,
  opacity: Opacity,
  color: string | undefined,
): readonly Stop[] {
  const colors = color ? plainStops(color, color) : readColors(gradient)
  const fading = readFading(opacity)
  return fading.every(stop => stop.opacity === 1) ? colors : joined(colors, fading)
}

const plainStops = (start: string, end: string): Stop[] => [
  { at: 0, color: start, opacity: 1 },
  { at: 1, color: end, opacity: 1 },
]

/** Files with a list of stops have the older `draw:start-color` and `draw:end-color`, too: the list counts. */
function readColors(gradient: XmlElement | undefined): readonly Stop[] {
  const stops = ['loext:gradient-stop', 'svg:stop']
    .flatMap(name => childrenNamed(gradient, name))
    .slice(0, mostStops)
    .map(({ attributes }) => ({
      at: readPart(attributes['svg:offset'], 0),
      color: readColor(attributes['loext:color-value'] ?? attributes['svg:stop-color']) ?? '000000',
      opacity: toShare(readPart(attributes['svg:stop-opacity'], 1)),
    }))
  if (stops.length) return inOrder(stops)
  const attributes = gradient?.attributes ?? {}
  const colorAt = (end: string) =>
    shaded(attributes[`draw:${end}-color`], attributes[`draw:${end}-intensity`])
  return plainStops(colorAt('start'), colorAt('end'))
}

function readFading({ element, start, end }: Opacity): readonly Omit<Stop, 'color'>[] {
  const stops = childrenNamed(element, 'loext:opacity-stop').slice(0, mostStops)
  if (!stops.length)
    return [
      { at: 0, opacity: start },
      { at: 1, opacity: end },
    ]
  return inOrder(
    stops.map(({ attributes }) => ({
      at: readPart(attributes['svg:offset'], 0),
      opacity: toShare(readPart(attributes['svg:stop-opacity'], 1)),
    })),
  )
}

const inOrder = <Placed extends { readonly at: number }>(stops: readonly Placed[]): Placed[] =>
  stops.toSorted((a, b) => a.at - b.at)

/** A stop wherever the colour or the opacity has one, and two where either has a hard edge. */
function joined(colors: readonly Stop[], fading: readonly Omit<Stop, 'color'>[]): Stop[] {
  const grey = fading.map(stop => ({ ...stop, color: '000000' }))
  const places = new Set(inOrder([...colors, ...fading]).map(({ at }) => at))
  return [...places].flatMap(at => {
    const [before, behind] = sidesOf(colors, at)
    const [fadingBefore, fadingBehind] = sidesOf(grey, at)
    const first = { ...before, opacity: before.opacity * fadingBefore.opacity }
    if (before === behind && fadingBefore === fadingBehind) return [first]
    return [first, { ...behind, opacity: behind.opacity * fadingBehind.opacity }]
  })
}

/** What is seen right before a place and right behind it: the same, unless several stops stand there. */
function sidesOf(stops: readonly Stop[], at: number): readonly [before: Stop, behind: Stop] {
  const there = stops.filter(stop => stop.at === at)
  const [first = mixedAt(stops, at)] = there
  return [first, there.at(-1) ?? first]
}

/** A share: "25%" or "0.25" */
export function readPart(text: string | undefined, usual: number): number {
  const value = readShare(text) ?? Number.parseFloat(text ?? '')
  return Number.isFinite(value) ? value : usual
}

/** A colour, darkened to its intensity: at "50%", red, green and blue are half of what they were. */
function shaded(text: string | undefined, intensity: string | undefined): string {
  const color = readColor(text) ?? '000000'
  const share = toShare(readShare(intensity) ?? 1)
  if (share === 1) return color
  const [red, green, blue] = parseHex(`#${color}`)
  return toHex([red * share, green * share, blue * share]).slice(1)
}
