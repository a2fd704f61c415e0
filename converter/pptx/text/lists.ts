import { formatListNumber } from '#office/schema/lists/formats/list-formats.ts'
import type { MarkJson } from '../../document-json.ts'
import { scriptNumbers } from '../../script-numbers.ts'
import { type BulletProperties, bulletSign, numberLook } from './bullets.ts'

interface Numbers {
  readonly scheme: string
  readonly start: number
}

interface Sequence {
  readonly key: string
  /** of the list that it makes, once there is one: that of its last numbers, as each list has a look */
  id?: string | undefined
  /** the marks of that list */
  marks?: string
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

  /**
   * The marker as a text of its own, for a paragraph that has no room before it. Undefined for one without
   * a marker.
   */
  textFor(properties: BulletProperties, level: number): string | undefined {
    const { bullet } = properties
    const text = this.nextText(properties, level)
    if (text === undefined) return undefined
    this.#endNumbers(bullet?.kind === 'number' ? level + 1 : level)
    // The engine doesn't count what it doesn't write: its next number begins a list.
    if (bullet?.kind === 'number') this.#count(bullet, level).sequence.id = undefined
    return text
  }

  /** Like `textFor`, for a paragraph that may take the next number or not. */
  nextText(properties: BulletProperties, level: number): string | undefined {
    const { bullet } = properties
    if (bullet?.kind === 'sign') return bulletSign(bullet.sign, properties)
    if (bullet?.kind !== 'number') return undefined
    const { format, before, after } = numberLook(bullet.scheme)
    const { next } = this.#sequenceOf(bullet, level)
    const number = scriptNumbers.get(format)?.(next) ?? formatListNumber(format, next)
    return before + number + after
  }

  /** The list for a paragraph whose marker looks like this; undefined for one without a marker. */
  idFor(
    properties: BulletProperties,
    level: number,
    marks: readonly MarkJson[],
  ): string | undefined {
    const { bullet, font } = properties
    this.#endNumbers(bullet?.kind === 'number' ? level + 1 : level)
    if (bullet?.kind !== 'sign' && bullet?.kind !== 'number') return undefined
    const place = `%${level + 1}`
    if (bullet.kind === 'sign') {
      if (bullet.picture) {
        const look = { format: `picture_${bullet.picture}`, text: place }
        return this.#shared('ul', level, { ...look, align: 'left', marks })
      }
      const sign = bulletSign(bullet.sign, properties)
      const isInTextFont = font || usualSign.test(sign)
      const look = isInTextFont ? signLook(sign, place) : { format: `bullet_${sign}`, text: place }
      return this.#shared('ul', level, { ...look, align: 'left', marks })
    }
    const { format, before, after } = numberLook(bullet.scheme)
    const { number, sequence } = this.#count(bullet, level)
    // The engine aligns these to the right, whatever a list says: they are written as signs.
    const written = format.endsWith('Roman')
      ? formatListNumber(format, number)
      : scriptNumbers.get(format)?.(number)
    if (written !== undefined) {
      const look = signLook(before + written + after, place)
      return this.#shared('ul', level, { ...look, align: 'left', marks })
    }
    const text = `${before}${place}${after}`
    const look = JSON.stringify(marks)
    if (sequence.id === undefined || sequence.marks !== look) {
      const config = { format, text, start: number, align: 'left', marks }
      sequence.id = this.#begin('ol', level, config)
      sequence.marks = look
    }
    return sequence.id
  }

  /** Goes on with the numbers of that level when they are of the same kind. */
  #count(numbers: Numbers, level: number) {
    const sequence = this.#sequenceOf(numbers, level)
    this.#running[level] = sequence
    return { sequence, number: sequence.next++ }
  }

  #sequenceOf({ scheme, start }: Numbers, level: number): Sequence {
    const key = `${scheme} ${start}`
    const running = this.#running[level]
    return running?.key === key ? running : { key, next: start }
  }

  /** What is less deep, or of the same depth without a number, ends the numbers before it. */
  #endNumbers(level: number): void {
    this.#running.length = Math.min(this.#running.length, level)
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

/** Dots and dashes, which fonts of texts have: they look as in the lines that have them as a part of their text. */
const usualSign = /^[\u0020-\u206f]$/

/** The engine draws signs in a font of its own, but the words around them in that of the list. */
const signLook = (sign: string, place: string) => ({
  format: `bullet_${sign}`,
  text: sign.includes('%') ? place : sign,
})
