import { sumBy } from 'es-toolkit'
import { diagramLetters } from '../../fitting/fitting-rules.ts'
import { circles, hub } from './arrange-around.ts'
import { blocks } from './arrange-blocks.ts'
import { chevrons } from './arrange-chevrons.ts'
import { headedColumns } from './arrange-columns.ts'
import { cycle } from './arrange-cycle.ts'
import { headedRows } from './arrange-headed-rows.ts'
import { levels, tiers } from './arrange-levels.ts'
import { framedStack, stack } from './arrange-lists.ts'
import { matrix } from './arrange-matrix.ts'
import { pyramid, slices } from './arrange-pyramid.ts'
import { segments } from './arrange-segments.ts'
import { steps } from './arrange-steps.ts'
import { wholeTextOf } from './diagram-text.ts'
import { fitsShape, leastArea, roomForLines } from './fit-diagram-text.ts'
import type { Arrange, PlacedShape, Room } from './placed-shape.ts'
import type { DiagramPlan, DiagramPoint } from './read-diagram.ts'

/** By the name of the layout. Layouts without an entry go by their kind, and all others are blocks. */
const layouts: readonly (readonly [RegExp, Arrange])[] = [
  [/^vList[56]$|^chevron2$/, headedRows],
  [/^vList2$/, stack],
  [/^list1$/, framedStack],
  [/^hList\d*$|^lProcess\d*$/, headedColumns],
  [/^chevron1$|^hChevron3$/, chevrons],
  [/^process4$/, segments],
  [/^hierarchy4$/, tiers],
  [/^matrix1$/, matrix],
  [/^pyramid2$/, pyramid],
  [/^pyramid[13]$/, slices],
  [/^venn1$/, circles],
  [/^radial1$/, hub],
]

const kinds: ReadonlyMap<string, Arrange> = new Map([
  ['hierarchy', levels],
  ['process', steps],
  ['cycle', cycle],
])

const smallestSize = diagramLetters.smallest

/** Up to so many texts, all are shown, even where they run out of their shapes. */
const mostCrowded = 50

export function placeDiagram(plan: DiagramPlan, room: Room): PlacedShape[] {
  const known = layouts.find(([name]) => name.test(plan.layout))?.[1]
  const arrange = known ?? kinds.get(plan.category) ?? blocks
  const shapes = placeLegible(arrange, plan, room)
  if (!plan.runsLeft) return shapes
  return shapes.map(shape => {
    const { place, deg = 0 } = shape
    const left = room.width - place.left - place.width
    return { ...shape, place: { ...place, left }, deg: -deg, isMirrored: true }
  })
}

/** Leaves out the second half of too many texts until the rest can be read: a browser would take seconds for all. */
function placeLegible(arrange: Arrange, plan: DiagramPlan, room: Room): PlacedShape[] {
  const { points } = plan
  const count = countPoints(points)
  if (count <= mostCrowded) return arrange(plan, room)
  const letters = sumBy(points, point => leastArea(wholeTextOf(point), smallestSize))
  const shapes = letters <= room.width * room.height ? arrange(plan, room) : undefined
  if (shapes?.every(isLegible)) return shapes
  return placeLegible(arrange, { ...plan, points: firstPoints(points, Math.ceil(count / 2)) }, room)
}

function isLegible({ text, size = smallestSize, place }: PlacedShape): boolean {
  if (!text || size > smallestSize) return true
  const { length, depth } = roomForLines({ text, width: place.width, height: place.height })
  return fitsShape(text, size, length, depth)
}

const countPoints = (points: readonly DiagramPoint[]): number =>
  points.reduce((count, point) => count + 1 + countPoints(point.points), 0)

/** The first `most` texts in reading order, in which each comes before those below it. */
function firstPoints(points: readonly DiagramPoint[], most: number): DiagramPoint[] {
  const first: DiagramPoint[] = []
  let left = most
  for (const point of points) {
    if (left <= 0) break
    const shown = { ...point, points: firstPoints(point.points, left - 1) }
    first.push(shown)
    left -= countPoints([shown])
  }
  return first
}
