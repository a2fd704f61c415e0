import type { LineSpaceRecord } from '../../text/lines/line-results.ts'

/**
 * What text keeps out of, such as a drawing that it flows around. px from the left edge of the text around
 * the paragraph, and from the top of the paragraph's first line.
 */
export interface Obstacle {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

/** px; office programs put no text into less. */
export const leastRoom = 96

/** px that lines may reach into an obstacle: heights are rounded. */
const tolerance = 1

/** Finds room for one line after the other: beside obstacles, on both sides of one, or below them. */
export class RoomBeside {
  readonly #obstacles: readonly Obstacle[]
  /** px that a line is high */
  readonly #height: number
  /** px that a line needs at once, for what can't be parted */
  readonly #width: number
  /** what is free at the other side of the last line, and the top of both */
  #other: { readonly space: LineSpaceRecord; readonly top: number } | undefined

  constructor(obstacles: readonly Obstacle[], height: number, width: number) {
    this.#obstacles = obstacles
    this.#height = height
    this.#width = width
  }

  /** For a line that would begin at `top`. */
  next(space: LineSpaceRecord, top: number): LineSpaceRecord {
    const other = this.#other
    this.#other = undefined
    if (other) return { ...other.space, above: other.top - top }
    const [start, end] = space.margin ?? [0, 0]
    const least = Math.min(space.width - start - end, Math.max(leastRoom, this.#width))
    let above = 0
    // Each turn leaves at least one of them above.
    for (let turn = 0; turn <= this.#obstacles.length; turn++) {
      const from = top + above
      const met = this.#obstacles.filter(each => {
        const isBeside = each.right > start && each.left < space.width - end
        const isAtHeight = each.top < from + this.#height - tolerance
        return isBeside && isAtHeight && each.bottom > from + tolerance
      })
      if (met.length === 0) return above > 0 ? { ...space, above } : space
      const left = Math.min(...met.map(each => each.left))
      const right = Math.max(...met.map(each => each.right))
      const before: LineSpaceRecord = { ...space, margin: [start, space.width - left], above }
      const after: LineSpaceRecord = { ...space, margin: [right, end], above }
      const hasRoomAfter = space.width - end - right >= least
      if (left - start >= least) {
        if (hasRoomAfter) this.#other = { space: { ...after, filled: undefined }, top: from }
        return before
      }
      if (hasRoomAfter) return after
      above = Math.min(...met.map(each => each.bottom)) - top
    }
    return { ...space, above }
  }
}
