import type { LineSpaceRecord } from '#common/text/lines/line-results.ts'
import type { Obstacle } from '#office/drawing/geometry/drawing-config.ts'
import type { LineNeeds } from './line-needs.ts'
import { placeTolerance } from './obstacle-places.ts'

/** The lines of a paragraph that stand on one page, with what is around them there. */
export interface Stretch {
  readonly firstLine: number
  /** counted from the top of that line */
  readonly obstacles: readonly Obstacle[]
}

/**
 * px by which a line may reach into a drawing that begins below its top. Office programs round heights to 1/20 pt, and have a line
 * stand below the drawing if only a little more is missing.
 */
const heightTolerance = 0.1

/** px. Drawings as wide as the text leave less than this beside them: their own width is rounded, and they have margins. */
const leastFree = 20

/** Finds room for one line after the other: beside obstacles, between them, or below them. */
export class RoomBeside {
  readonly #stretches: readonly Stretch[]
  readonly #needs: LineNeeds
  #obstacles: readonly Obstacle[] = []
  /** the `top` that the obstacles count from */
  #origin = 0
  // A row is the lines that stand beside each other, with obstacles between them.
  /** what is still free in the row of the last line, in reading order */
  #others: LineSpaceRecord[] = []
  #rowTop = 0
  /** bottom of its highest line so far */
  #rowEnd = 0

  constructor(stretches: readonly Stretch[], needs: LineNeeds) {
    this.#stretches = stretches
    this.#needs = needs
  }

  /** For the line of that index, which would begin at `top`. */
  next(space: LineSpaceRecord, top: number, index: number): LineSpaceRecord {
    return this.#next(space, top, index, this.#needs.width)
  }

  /** For a line that may have nothing beside it. */
  nextBelow(space: LineSpaceRecord, top: number, index: number): LineSpaceRecord {
    this.#others = []
    return this.#next(space, top, index, Number.POSITIVE_INFINITY)
  }

  /** `needed`: px that have to be free */
  #next(space: LineSpaceRecord, top: number, index: number, needed: number): LineSpaceRecord {
    const stretch = this.#stretches.find(({ firstLine }) => firstLine === index)
    if (stretch) {
      this.#obstacles = stretch.obstacles
      this.#origin = top
      this.#others = []
      this.#rowEnd = top
    }
    // The line before ended at `top`, but one beside it may be higher.
    const rowEnd = Math.max(top, this.#rowEnd)
    const beside = this.#others.shift()
    if (beside) {
      this.#rowEnd = rowEnd
      return { ...beside, above: this.#rowTop - top }
    }
    this.#rowEnd = top
    let from = rowEnd
    // Each turn goes below at least one of the obstacles.
    for (let turn = 0; turn <= this.#obstacles.length; turn++) {
      const met = this.#findMet(space, from - this.#origin, index, needed)
      if (met.length === 0) break
      const [first, ...others] = this.#findRooms(space, met, needed)
      if (first) {
        this.#others = others
        this.#rowTop = from
        return { ...first, filled: space.filled, above: from - top }
      }
      from = this.#origin + Math.min(...met.map(({ bottom }) => bottom))
    }
    return from > top ? { ...space, above: from - top } : space
  }

  /**
   * The obstacles at the line's height that it has to keep clear of: all in its width. A line without anything to be seen has
   * `needed` 0 and can stand beside most: for it, only those count that leave next to nothing free on either side.
   */
  #findMet(
    { width, margin: [start, end] = [0, 0] }: LineSpaceRecord,
    from: number,
    index: number,
    needed: number,
  ): Obstacle[] {
    const { height, firstHeight } = this.#needs
    const to = from + (index === 0 ? firstHeight : height) - heightTolerance
    const reaches: (obstacle: Obstacle) => boolean =
      needed > 0
        ? ({ left, right }) => right > start && left < width - end
        : ({ left, right }) => left < start + leastFree && right > width - end - leastFree
    return this.#obstacles.filter(
      obstacle => obstacle.top < to && obstacle.bottom > from + placeTolerance && reaches(obstacle),
    )
  }

  /** What is free between the obstacles and wide enough. */
  #findRooms(
    { width, margin: [start, end] = [0, 0] }: LineSpaceRecord,
    obstacles: readonly Obstacle[],
    needed: number,
  ): LineSpaceRecord[] {
    const least = Math.min(width - start - end, Math.max(needed, leastFree))
    const rooms: LineSpaceRecord[] = []
    let free = start
    const edge = { left: width - end, right: width - end }
    for (const { left, right } of [...obstacles.toSorted((a, b) => a.left - b.left), edge]) {
      if (left - free >= least && left > free) rooms.push({ width, margin: [free, width - left] })
      free = Math.max(free, right)
    }
    return this.#needs.direction === 'rtl' ? rooms.reverse() : rooms
  }
}
