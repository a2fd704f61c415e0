import type { TextAnchor } from '../../art/text-drawing.ts'
import { isOnItsSide, type Place, placeAround } from '../drawing/place.ts'
import { readEmu } from '../lengths.ts'
import type { Properties } from '../properties.ts'

/** EMU at each side */
export type Sides = TextAnchor['distance']

/**
 * How far a turned drawing reaches beyond the box that it has without the turn, or beyond that box on its side where it
 * lies there; less than 0 where it ends inside. Modern files place drawings by that box, OpenDocument ones by what is seen.
 */
export function reachOfTurn(place: Place): Sides {
  const seen = placeAround([place])
  const [width, height] = isOnItsSide(place)
    ? [place.height, place.width]
    : [place.width, place.height]
  const across = Math.round((seen.width - width) / 2)
  const down = Math.round((seen.height - height) / 2)
  return { top: down, right: across, bottom: down, left: across }
}

/** How far the line and the shadow of a shape reach beyond it. */
export function reachOfPaint(look: Properties): Sides {
  const length = (name: string) => readEmu(look.get(name)) ?? 0
  const line = look.get('draw:stroke') === 'none' ? 0 : length('svg:stroke-width') / 2
  if (look.get('draw:shadow') !== 'visible') {
    return { top: line, right: line, bottom: line, left: line }
  }
  const [x, y] = [length('draw:shadow-offset-x'), length('draw:shadow-offset-y')]
  const blur = length('loext:shadow-blur')
  const beyond = (offset: number) => Math.round(line + Math.max(0, blur + offset))
  return { top: beyond(-y), right: beyond(x), bottom: beyond(y), left: beyond(-x) }
}

export const addSides = (one: Sides, other: Sides): Sides => ({
  top: one.top + other.top,
  right: one.right + other.right,
  bottom: one.bottom + other.bottom,
  left: one.left + other.left,
})
