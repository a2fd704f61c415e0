import { blocks } from './arrange-blocks.ts'
import { headingOf, wholeTextOf } from './diagram-text.ts'
import { fitTogether, insideRound } from './fit-diagram-text.ts'
import { type Arrange, type Place, type PlacedShape, type Room, scaled } from './placed-shape.ts'
import * as proportions from './proportions.ts'
import type { DiagramPoint, PointShape } from './read-diagram.ts'

const mostTiles = 4

/** What is below a heading stands in four tiles around it. */
export const matrix: Arrange = (plan, room) => {
  const [heading] = plan.points
  const tiles = heading?.points.slice(0, mostTiles) ?? []
  if (!heading || tiles.length === 0) return blocks(plan, room)
  // The layout lists the shapes of the four tiles first, and then the one in their middle.
  const looks = plan.shapes.filter(({ isText }) => !isText)
  return [...placeTiles(tiles, looks, room), placeInMiddle(heading, looks[mostTiles], room)]
}

function placeTiles(
  tiles: readonly DiagramPoint[],
  looks: readonly PointShape[],
  room: Room,
): PlacedShape[] {
  const size = {
    width: proportions.matrix.tile * room.width,
    height: proportions.matrix.tile * room.height,
  }
  const places = tiles.map((_, at) => {
    const [left, top] = [(at % 2) * size.width, Math.floor(at / 2) * size.height]
    return asMade({ left, top, ...size }, looks[at])
  })
  // The text of a tile stands at its outer edge, as the heading covers the inner corner.
  const textPlaces = places.map(({ left, top, width, height }, at): Place => {
    const isBelow = at >= 2
    const free = (1 - proportions.matrix.textHeight) * height
    return { left, top: isBelow ? top + free : top, width, height: height - free }
  })
  const texts = tiles.map(wholeTextOf)
  const sizes = fitTogether(texts.map((text, at) => ({ text, ...textPlaces[at]! })))
  const drawn = tiles.map((point, at) => ({
    place: places[at]!,
    preset: 'rect',
    label: looks[at]?.label ?? 'node1',
    point,
  }))
  const written = texts.map((text, at) => ({
    place: textPlaces[at]!,
    preset: 'rect',
    label: looks[at]?.label ?? 'node1',
    isBare: true,
    text,
    size: sizes[at]!,
  }))
  return [...drawn, ...written]
}

function placeInMiddle(
  heading: DiagramPoint,
  look: PointShape | undefined,
  room: Room,
): PlacedShape {
  const { centerWidth, centerHeight } = proportions.matrix
  const middle = scaled({ left: 0, top: 0, ...room }, centerWidth, centerHeight)
  const place = asMade(middle, look)
  const text = headingOf(heading)
  const [size] = fitTogether([insideRound(text, place)])
  const label = look?.label ?? 'fgShp'
  return { place, preset: 'roundRect', label, point: heading, text, size: size! }
}

/** The place of a shape after its author has moved and resized it. */
function asMade(place: Place, look: PointShape | undefined): Place {
  const { left, top, width, height } = scaled(place, look?.width ?? 1, look?.height ?? 1)
  const across = (look?.shift ?? 0) * place.width
  return { left: left + across, top: top + (look?.drop ?? 0) * place.height, width, height }
}
