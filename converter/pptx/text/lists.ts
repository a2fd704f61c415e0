import type { MarkJson } from '../../document-json.ts'
import { type BulletProperties, bulletSign, numberLook } from './bullets.ts'

interface Sequence {
  readonly key: string
  readonly id: string
  /** the number of its next item */
  next: number
}

/** The lists of one text. The engine counts their items by itself, as long as they stand in one list. */
export class Lists {
  readonly #json = new Map<string, unknown>()
  readonly #ids = new Map<string, string>()
  /** by level, the numbers that the next paragraph may continue */
  readonly #running: (Sequence | undefined)[] = []

  /** Numbers begin anew in each text. */
  beginText(): void {
    this.#running.length = 0
  }

  /** By id; undefined for a text without lists. */
  get listMap(): Record<string, unknown> | undefined {
    return this.#json.size > 0 ? Object.fromEntries(this.#json) : undefined
  }

  /** The list for a paragraph whose marker looks like this; undefined for one without a marker. */
  idFor(
    { bullet, font }: BulletProperties,
    level: number,
    marks: readonly MarkJson[],
  ): string | undefined {
    // What is less deep, or of the same depth without a number, ends the numbers before it.
    this.#running.length = Math.min(
      this.#running.length,
      bullet?.kind === 'number' ? level + 1 : level,
    )
    if (!bullet || bullet.kind === 'none') return undefined
    const place = `%${level + 1}`
    if (bullet.kind === 'sign') {
      const sign = bulletSign(bullet.sign, font)
      const look = font ? signLook(sign, place) : { format: `bullet_${sign}`, text: place }
      return this.#shared('ul', level, { ...look, align: 'left', marks })
    }
    const { scheme, start } = bullet
    const { format, before, after } = numberLook(scheme)
    const key = `${scheme} ${start}`
    const running = this.#running[level]
    const number = running?.key === key ? running.next++ : start
    if (format.endsWith('Roman')) {
      // The engine aligns these to the right, whatever a list says: they are written as signs.
      const sign = format === 'lowerRoman' ? toRoman(number).toLowerCase() : toRoman(number)
      if (running?.key !== key) this.#running[level] = { key, id: '', next: start + 1 }
      const look = signLook(before + sign + after, place)
      return this.#shared('ul', level, { ...look, align: 'left', marks })
    }
    if (running?.key === key) return running.id
    const text = `${before}${place}${after}`
    const id = this.#begin('ol', level, { format, text, start, align: 'left', marks })
    this.#running[level] = { key, id, next: start + 1 }
    return id
  }

  #shared(type: string, level: number, config: object): string {
    const key = JSON.stringify([level, config])
    let id = this.#ids.get(key)
    if (id === undefined) {
      id = this.#begin(type, level, config)
      this.#ids.set(key, id)
    }
    return id
  }

  #begin(type: string, level: number, config: object): string {
    const id = `list-${this.#json.size + 1}`
    const above = Array.from({ length: level }, () => ({}))
    this.#json.set(id, { type, configs: [...above, config] })
    return id
  }
}

/** The engine draws signs in a font of its own, but the words around them in that of the list. */
const signLook = (sign: string, place: string) => ({
  format: `bullet_${sign}`,
  text: sign.includes('%') ? place : sign,
})

const numerals: readonly (readonly [value: number, letters: string])[] = [
  [1000, 'M'],
  [900, 'CM'],
  [500, 'D'],
  [400, 'CD'],
  [100, 'C'],
  [90, 'XC'],
  [50, 'L'],
  [40, 'XL'],
  [10, 'X'],
  [9, 'IX'],
  [5, 'V'],
  [4, 'IV'],
  [1, 'I'],
]

function toRoman(number: number): string {
  let [rest, text] = [number, '']
  for (const [value, letters] of numerals) {
    text += letters.repeat(Math.floor(rest / value))
    rest %= value
  }
  return text
}
