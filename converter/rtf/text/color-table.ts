import type { Destination } from '../destination.ts'

/** The colours of a file by number. The first is the reader's own. */
export class ColorTable implements Destination {
  /** "rrggbb" */
  readonly colors: (string | undefined)[] = []
  #parts: { red?: number; green?: number; blue?: number } = {}

  control(word: string, value = 0): void {
    if (word === 'red' || word === 'green' || word === 'blue') this.#parts[word] = value & 255
  }

  text(text: string): void {
    for (const sign of text) {
      if (sign !== ';') continue
      const { red, green = 0, blue = 0 } = this.#parts
      const digits = ((red ?? 0) << 16) | (green << 8) | blue
      this.colors.push(red === undefined ? undefined : digits.toString(16).padStart(6, '0'))
      this.#parts = {}
    }
  }
}
