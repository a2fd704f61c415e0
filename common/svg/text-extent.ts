import type { Box } from './box.ts'
import { lengthOf, readLengths, unitsOf } from './lengths.ts'
import type { Surroundings } from './surroundings.ts'
import type { SvgElement } from './svg-element.ts'

/** How far the letters of a text may reach that is written across, in its units. NaN where that can't be told. */
export class TextExtent {
  readonly #across = new Places()
  readonly #down = new Places()
  /** of all letters, each as wide as its font's size */
  #width = 0
  #tallest = 0

  /** Takes the places that an element gives to its letters. */
  place({ name, attributes }: SvgElement, surroundings: Surroundings): void {
    const pathPlace = name === 'textPath' ? 'unknown' : ''
    this.#across.add(attributes.get('x') ?? pathPlace, attributes.get('dx'), surroundings)
    this.#down.add(attributes.get('y') ?? pathPlace, attributes.get('dy'), surroundings)
  }

  /** Letters stand behind those before them, and the first at 0, unless they have a place. */
  write(count: number, fontSize: number): void {
    this.#across.begin()
    this.#down.begin()
    this.#width += count * fontSize
    this.#tallest = Math.max(this.#tallest, fontSize)
  }

  get box(): Box {
    if (this.#width === 0) return { left: 0, top: 0, right: 0, bottom: 0 }
    const [across, down] = [this.#across, this.#down]
    return {
      left: across.first - this.#width,
      top: down.first - this.#tallest,
      right: across.last + this.#width,
      bottom: down.last,
    }
  }
}

/** Along one axis. */
class Places {
  #first = Number.POSITIVE_INFINITY
  #last = Number.NEGATIVE_INFINITY
  /** by how much letters are moved, at most */
  #moved = 0

  get first(): number {
    return this.#first - this.#moved
  }

  get last(): number {
    return this.#last + this.#moved
  }

  add(places: string, moves: string | undefined, { fontSize, view }: Surroundings): void {
    for (const place of places.match(/[^\s,]+/g) ?? []) this.#include(lengthOf(place))
    if (moves !== undefined) this.#moved += unitsOf(readLengths(moves), fontSize, view)
  }

  begin(): void {
    if (this.#first === Number.POSITIVE_INFINITY) this.#include(0)
  }

  #include(place: number): void {
    this.#first = Math.min(this.#first, place)
    this.#last = Math.max(this.#last, place)
  }
}
