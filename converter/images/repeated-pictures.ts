/**
 * Characters of data URLs that drawings repeat as a whole: some five large photos. What comes after them gets no more
 * of a picture than is seen.
 */
const mostWhole = 20_000_000
/** Of all that is repeated: a photo in other colours on each of fifty slides */
const mostRepeated = 200_000_000

/**
 * How often drawings may repeat the same picture: each brings its pictures along, and a browser keeps them all. The
 * first of each is free.
 */
export class RepeatedPictures {
  readonly #known = new Set<string>()
  #length = 0

  /** Notes that a drawing has the whole picture. False where it should only get the part that it shows. */
  takeWhole(name: string, length: number): boolean {
    return this.#take(name, length, mostWhole)
  }

  /** Notes that a drawing has the part that it shows. False where even that is too much. */
  take(name: string, length: number): boolean {
    return this.#take(name, length, mostRepeated)
  }

  #take(name: string, length: number, most: number): boolean {
    if (!this.#known.has(name)) {
      this.#known.add(name)
      return true
    }
    if (this.#length + length > most) return false
    this.#length += length
    return true
  }
}
