/** What an item says of its number */
export interface Numbers {
  readonly scheme: string
  readonly start: number
}

export interface Sequence {
  readonly key: string
  /** of the list that the next number joins; undefined where that begins a new list */
  id?: string | undefined
  /** the marks of that list: a number with others begins a new one, too */
  marks?: string
  /** the number of its next item */
  next: number
}

/** The numbers of one text, which go on from item to item of a level until something comes between them. */
export class RunningNumbers {
  /** by level, those that the next paragraph may continue */
  readonly #levels: (Sequence | undefined)[] = []

  /** Goes on with the numbers of that level when they are of the same kind. */
  count(numbers: Numbers, level: number): { readonly sequence: Sequence; readonly number: number } {
    const sequence = this.at(numbers, level)
    this.#levels[level] = sequence
    return { sequence, number: sequence.next++ }
  }

  /** The numbers that an item would go on with, without counting it. */
  at({ scheme, start }: Numbers, level: number): Sequence {
    const key = `${scheme} ${start}`
    const running = this.#levels[level]
    return running?.key === key ? running : { key, next: start }
  }

  /** Ends the numbers of this level and of all deeper ones: the next number there begins anew. */
  endFrom(level: number): void {
    this.#levels.length = Math.min(this.#levels.length, level)
  }
}
