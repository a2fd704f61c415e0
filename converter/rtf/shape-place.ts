/*
 * Gathers what is said of one shape while its words and text arrive, and turns it into a style
 * string and a wrap element on request. `control` chooses whether a name or its value is being
 * filled, and `text` appends to that one, so the calls must come in the order of the file. The
 * getters compute from the two maps each time, so they are complete only once the whole shape has
 * been read.
 */
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { Destination } from './destination.ts'

const wraps = ['square', 'topAndBottom', 'square', 'none', 'tight', 'through']
const horizontalOrigins = ['margin', 'page', 'text', 'char']
const verticalOrigins = ['margin', 'page', 'text', 'line']
const horizontalAligns = ['absolute', 'left', 'center', 'right']
const verticalAligns = ['absolute', 'top', 'center', 'bottom']

/** Reads what is said of a shape, in words and in pairs of a name and a value. */
export class ShapePlace implements Destination {
  readonly #words = new Map<string, number>()
  readonly #options = new Map<string, string>()
  #name = ''
  #isName = false

  control(word: string, value = 0): void {
    this.#isName = word === 'sn'
    if (this.#isName) this.#name = ''
    else if (word === 'sv') this.#options.set(this.#name, '')
    else this.#words.set(word, value)
  }

  text(text: string): void {
    if (this.#isName) this.#name += text
    else if (this.#options.has(this.#name)) {
      this.#options.set(this.#name, this.#options.get(this.#name) + text)
    }
  }

  /** The place as a style, or undefined where the shape has none of its own, such as in a group. */
  get style(): string | undefined {
    // A word that never came counts as 0, so a shape without any edges has no width and gets no
    // style.
    const side = (name: string) => this.#words.get(`shp${name}`) ?? 0
    const [left, top] = [side('left'), side('top')]
    const [width, height] = [side('right') - left, side('bottom') - top]
    if (width <= 0 || height <= 0) return undefined
    const isBehind = side('fblwtxt') === 1 || this.#options.get('fBehindDocument') === '1'
    // A value that is no valid index falls back to the usual one: "posh" with 9 gives "absolute".
    const named = (names: readonly string[], name: string, usual: number) =>
      names[Number(this.#options.get(name) ?? usual)] ?? names[usual]
    // Lengths are divided by 20 to get points, so 1440 becomes 72pt.
    return [
      'position:absolute',
      `margin-left:${left / 20}pt`,
      `margin-top:${top / 20}pt`,
      `width:${width / 20}pt`,
      `height:${height / 20}pt`,
      `z-index:${isBehind ? -1 : side('z') + 1}`,
      `mso-position-horizontal:${named(horizontalAligns, 'posh', 0)}`,
      `mso-position-horizontal-relative:${named(horizontalOrigins, 'posrelh', this.#origin('bx'))}`,
      `mso-position-vertical:${named(verticalAligns, 'posv', 0)}`,
      `mso-position-vertical-relative:${named(verticalOrigins, 'posrelv', this.#origin('by'))}`,
    ].join(';')
  }

  get wrap(): XmlElement {
    return makeElement('w10:wrap', { type: wraps[this.#words.get('shpwr') ?? 3] ?? 'none' })
  }

  /** As a number of the lists above. */
  #origin(axis: 'bx' | 'by'): number {
    // The page wins if both words are present; with neither, 2 picks "text".
    if (this.#words.has(`shp${axis}page`)) return 1
    return this.#words.has(`shp${axis}margin`) ? 0 : 2
  }
}
