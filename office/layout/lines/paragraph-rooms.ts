import type { LineSpaceRecord } from '#common/text/lines/line-results.ts'
import type { LineEnds } from '#common/text/lines/lines-before-ends.ts'
import { leastRoom } from '#common/text/lines/paragraph-rules.ts'
import type { Obstacle } from '#office/drawing/geometry/drawing-config.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { LineNeeds } from './line-needs.ts'
import { findDrawingsOver, findObstacles } from './line-over.ts'
import { RoomBeside, type Stretch } from './room-beside.ts'

/** What is around a paragraph where it stands. */
export interface Surroundings {
  /** px that its own drawings over the text stand lower than the file has them */
  readonly drawingsDown: number
  /** what its lines keep clear of, its own drawings included; page by page */
  readonly stretches: readonly Stretch[]
}

/**
 * Where a paragraph's lines end from `firstLine` on, up to that of the next `EndRoom`. In columns of different widths, lines are
 * as wide as the column in which they stand.
 */
export interface EndRoom {
  readonly firstLine: number
  /** px by which the lines end before the paragraph's indent; less than 0 where they go on beyond it */
  readonly px: number
}

/** To be called for one line after the other; `top` is px from the first one, `from` an offset of the joined text. */
export type LineSpaces = (index: number, top: number, from: number) => LineSpaceRecord

const noEndRooms: readonly EndRoom[] = []

/**
 * What paragraphs have around them on their pages, which is only known once these are filled. The lines of a paragraph
 * follow it from the next time that it is drawn.
 */
export class ParagraphRooms {
  /** only of paragraphs that have more around them than their own drawings */
  readonly #surroundings = new WeakMap<Node, Surroundings>()
  readonly #endRooms = new WeakMap<Node, readonly EndRoom[]>()
  readonly #lineEnds = new WeakMap<Node, LineEnds>()
  /** of the paragraphs whose lines have obstacles */
  readonly #firstLines = new WeakMap<Node, { space: LineSpaceRecord; needs: LineNeeds }>()

  getSurroundings(paragraph: Node): Surroundings {
    const known = this.#surroundings.get(paragraph)
    if (known) return known
    const obstacles = findObstacles(paragraph)
    return { drawingsDown: 0, stretches: obstacles.length > 0 ? [{ firstLine: 0, obstacles }] : [] }
  }

  setSurroundings(paragraph: Node, surroundings: Surroundings): void {
    this.#surroundings.set(paragraph, surroundings)
  }

  /** In the order of the lines that they begin with. */
  getEndRooms(paragraph: Node): readonly EndRoom[] {
    return this.#endRooms.get(paragraph) ?? noEndRooms
  }

  setEndRooms(paragraph: Node, rooms: readonly EndRoom[]): void {
    this.#endRooms.set(paragraph, rooms)
  }

  /** Offsets of the paragraph's joined text at which a line ends in any case. */
  getLineEnds(paragraph: Node): LineEnds | undefined {
    return this.#lineEnds.get(paragraph)
  }

  setLineEnds(paragraph: Node, ends: LineEnds): void {
    this.#lineEnds.set(paragraph, ends)
  }

  /**
   * `first` and `others` are the rooms that the paragraph's lines have by themselves. The first is kept for `findStart`, which
   * knows nothing of a paragraph before.
   */
  findSpaces(
    paragraph: Node,
    first: LineSpaceRecord,
    others: LineSpaceRecord,
    measureNeeds: () => LineNeeds,
  ): LineSpaces {
    const endRooms = this.getEndRooms(paragraph)
    const ownSpace = (index: number) => withEndRoom(index === 0 ? first : others, endRooms, index)
    const { stretches } = this.getSurroundings(paragraph)
    if (stretches.length === 0 && findDrawingsOver(paragraph).length === 0) return ownSpace
    const needs = measureNeeds()
    this.#firstLines.set(paragraph, { space: first, needs })
    const rooms = new RoomBeside(stretches, needs)
    return (index, top, from) => {
      const space = ownSpace(index)
      return needs.clearLines.has(from)
        ? rooms.nextBelow(space, top, index)
        : rooms.next(space, top, index)
    }
  }

  /** By how many px these obstacles would move down the first line of a drawn paragraph with drawings over its text. */
  findStart(paragraph: Node, obstacles: readonly Obstacle[]): number {
    const line = this.#firstLines.get(paragraph)
    if (!line || obstacles.length === 0) return 0
    const rooms = new RoomBeside([{ firstLine: 0, obstacles }], line.needs)
    return rooms.next(line.space, 0, 0).above ?? 0
  }
}

function withEndRoom(
  space: LineSpaceRecord,
  rooms: readonly EndRoom[],
  index: number,
): LineSpaceRecord {
  const px = rooms.findLast(({ firstLine }) => firstLine <= index)?.px
  if (!px) return space
  const { width, margin: [start, end] = [0, 0] } = space
  return { ...space, margin: [start, Math.min(end + px, width - start - leastRoom)] }
}
