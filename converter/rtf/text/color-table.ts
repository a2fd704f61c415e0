import { hexDigits } from '#common/hex-digits.ts'
import type { Destination } from '../destination.ts'

/** The colours of a file by number. The first is mostly left empty, and stands for the colour that text has by itself. */
export class ColorTable implements Destination {
  /** "rrggbb"; undefined for an empty entry */
  readonly colors: (string | undefined)[] = []
  #parts: { red?: number; green?: number; blue?: number } = {}

  control(word: string, value = 0): void {
    if (word === 'red' || word === 'green' || word === 'blue') this.#parts[word] = value & 255
  }

  text(text: string): void {
    for (const sign of text) {
      if (sign !== ';') continue
      const { red, green = 0, blue = 0 } = this.#parts
      this.colors.push(red === undefined ? undefined : hexDigits([red, green, blue]))
      this.#parts = {}
    }
  }
}
