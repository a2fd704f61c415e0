import type { SvgDrawing } from './svg-drawing.ts'

/** Elements are numbered from 1, so that none follows this one. */
const none = -1

/**
 * Areas that invert the colours below them by their own (exclusive or), until the same areas are drawn again and restore
 * them. Only what was blackened in between is left different: it has the areas' colours. Older programs cut gradients to a
 * shape so, and shade areas by a pattern of black points. Areas that are drawn once simply cover what is below.
 */
export class Inversions {
  readonly #drawing: SvgDrawing
  /** with their clips, as they were drawn one after the other */
  #areas: string[] = []
  /** How many of them were drawn once more, in the same order. */
  #turnedBack = 0
  /** Numbers in the drawing: of the first area, and of the one drawn last. */
  #first = none
  #last = none

  constructor(drawing: SvgDrawing) {
    this.#drawing = drawing
  }

  add(area: string, clip: string | undefined): void {
    const element = this.#drawing.add(area, clip)
    const clipped = `${area}${clip}`
    const followsLast = element === this.#last + 1
    const turnsBack = this.#turnedBack > 0
    // The first to be turned back comes after what was drawn in between, unless it is the only one. The others follow it.
    const mayTurnBack = turnsBack ? followsLast : !followsLast || this.#areas.length === 1
    if (mayTurnBack && this.#areas[this.#turnedBack] === clipped) {
      this.#turnedBack += 1
    } else if (followsLast && !turnsBack) {
      this.#areas.push(clipped)
    } else {
      this.#areas = [clipped]
      this.#turnedBack = 0
      this.#first = element
    }
    this.#last = element
    if (this.#turnedBack === this.#areas.length) this.#finish()
  }

  #finish(): void {
    const count = this.#areas.length
    const drawn = this.#drawing.takeSince(this.#first)
    const between = drawn.slice(count, -count)
    const [shape] = between
    if (shape && between.length === 1) {
      const mask = this.#drawing.defineMask(shape, true)
      const areas = drawn.slice(0, count).join('')
      // Smooth edges would leave gaps between areas that stand side by side.
      const edges = count > 1 ? ' shape-rendering="crispEdges"' : ''
      this.#drawing.add(`<g mask="${mask}"${edges}>${areas}</g>`, undefined)
    } else for (const element of between) this.#drawing.add(element, undefined)
    this.#areas = []
    this.#turnedBack = 0
    this.#last = none
  }
}
