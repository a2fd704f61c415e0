import { formatListNumber } from '#office/schema/lists/formats/list-formats.ts'
import type { MarkJson } from '../../document-json.ts'
import type { StoredList } from '../../measuring/count-on.ts'
import { scriptNumbers } from '../../script-numbers.ts'
import { bulletSign } from './bullet-sign.ts'
import type { BulletProperties } from './bullets.ts'
import { numberLook } from './number-look.ts'
import { type Numbers, RunningNumbers } from './running-numbers.ts'

/** The lists of one text. The engine counts their items by itself, as long as they stand in one list. */
export class Lists {
  /** by id */
  readonly #json = new Map<string, StoredList>()
  /** of lists without numbers, by all that is said of them */
  readonly #ids = new Map<string, string>()
  readonly #numbers = new RunningNumbers()

  /** Numbers begin anew in each text. */
  beginText(): void {
    this.#numbers.endFrom(0)
  }

  /** By id; undefined for a text without lists. */
  get listMap(): Record<string, StoredList> | undefined {
    return this.#json.size > 0 ? Object.fromEntries(this.#json) : undefined
  }

  /**
   * Counts the paragraph and gives its marker as a text, for one that has no room before it. Undefined where it has no
   * marker.
   */
  takeText(properties: BulletProperties, level: number): string | undefined {
    const { bullet } = properties
    const text = this.nextText(properties, level)
    if (text === undefined) return undefined
    this.#numbers.endFrom(bullet?.kind === 'number' ? level + 1 : level)
    // The engine doesn't count what it doesn't write: its next number begins a list.
    if (bullet?.kind === 'number') this.#numbers.count(bullet, level).sequence.id = undefined
    return text
  }

  /** What `takeText` would give, without counting the paragraph. */
  nextText(properties: BulletProperties, level: number): string | undefined {
    const { bullet } = properties
    if (bullet?.kind === 'sign') return bulletSign(bullet.sign, properties)
    if (bullet?.kind !== 'number') return undefined
    const { format, before, after } = numberLook(bullet.scheme)
    const { next } = this.#numbers.at(bullet, level)
    const number = scriptNumbers.get(format)?.(next) ?? formatListNumber(format, next)
    return before + number + after
  }

  /** Counts the paragraph and gives the list for its marker; undefined where it has none. */
  takeId(
    properties: BulletProperties,
    level: number,
    marks: readonly MarkJson[],
  ): string | undefined {
    const { bullet, font } = properties
    this.#numbers.endFrom(bullet?.kind === 'number' ? level + 1 : level)
    if (bullet?.kind === 'number') return this.#idOfNumbers(bullet, level, marks)
    if (bullet?.kind !== 'sign') return undefined
    const text = placeOf(level)
    if (bullet.picture)
      return this.#idOfSigns({ format: `picture_${bullet.picture}`, text }, level, marks)
    const sign = bulletSign(bullet.sign, properties)
    const isInListFont = font || usualSign.test(sign)
    const look = isInListFont ? signLook(sign, level) : { format: `bullet_${sign}`, text }
    return this.#idOfSigns(look, level, marks)
  }

  #idOfNumbers(bullet: Numbers, level: number, marks: readonly MarkJson[]): string {
    const { format, before, after } = numberLook(bullet.scheme)
    const { number, sequence } = this.#numbers.count(bullet, level)
    // The engine aligns Roman numbers to the right, whatever a list says, and doesn't know those of `scriptNumbers`. Both are
    // written out, each as the sign of a list without numbers.
    const written = format.endsWith('Roman')
      ? formatListNumber(format, number)
      : scriptNumbers.get(format)?.(number)
    if (written !== undefined) {
      return this.#idOfSigns(signLook(before + written + after, level), level, marks)
    }
    const text = `${before}${placeOf(level)}${after}`
    const markKey = JSON.stringify(marks)
    if (sequence.id === undefined || sequence.marks !== markKey) {
      const config = { format, text, start: number, align: 'left', marks }
      sequence.id = this.#begin('ol', level, config)
      sequence.marks = markKey
    }
    return sequence.id
  }

  /** Lists without numbers are shared by all paragraphs with the same marker. */
  #idOfSigns(look: SignLook, level: number, marks: readonly MarkJson[]): string {
    const config = { ...look, align: 'left', marks }
    const key = JSON.stringify([level, config])
    let id = this.#ids.get(key)
    if (id === undefined) {
      id = this.#begin('ul', level, config)
      this.#ids.set(key, id)
    }
    return id
  }

  #begin(type: 'ol' | 'ul', level: number, config: object): string {
    const id = `list-${this.#json.size + 1}`
    const above = Array.from({ length: level }, () => ({}))
    this.#json.set(id, { type, configs: [...above, config] })
    return id
  }
}

interface SignLook {
  readonly format: string
  readonly text: string
}

/** What the engine replaces by the number or sign of a level */
const placeOf = (level: number): string => `%${level + 1}`

/** Signs that fonts for texts have, such as dots and dashes: the list's font, that of the paragraph as a rule, can draw them. */
const usualSign = /^[\u0020-\u206f]$/

/**
 * A marker that is drawn in the list's font: the engine has a font of its own for what it puts in the place of a
 * level, but not for the text around that. A sign with a "%" could be taken for such a place.
 */
const signLook = (sign: string, level: number): SignLook => ({
  format: `bullet_${sign}`,
  text: sign.includes('%') ? placeOf(level) : sign,
})
