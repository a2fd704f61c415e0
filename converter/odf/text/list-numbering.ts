import { elements, type XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { outlineName } from './headings.ts'
import { hasLabel, readLevelIndents, readStop } from './list-level.ts'
import { usualStyle, withAllLevels } from './list-style-levels.ts'
import { makeNumberingPart, type NumberedList } from './numbering-part.ts'
import { type ItemPlace, makeIndents } from './paragraph-indents.ts'

/** What a list counts from */
interface FirstNumber {
  /** counted from 0 */
  readonly level: number
  readonly start: number
}

/** Gives lists their numbers, and writes what each looks like. */
export class ListNumbering {
  readonly #styles: OdfStyles
  /** the definition of each list style that is used */
  readonly #definitions = new Map<XmlElement, number>()
  readonly #lists: NumberedList[] = []
  /** the number of the list that was begun last with each style */
  readonly #latest = new Map<XmlElement, number>()
  /** the numbers of each list's other looks, by style */
  readonly #looks = new Map<NumberedList, Map<XmlElement, number>>()
  #headings: number | undefined

  constructor(styles: OdfStyles) {
    this.#styles = styles
  }

  /**
   * Begins a list and gives its number. It counts from `first`, or from where its style says. Undefined for a style that
   * says nothing of lists.
   */
  start(name: string | undefined, first?: FirstNumber): number | undefined {
    const style = this.#find(name)
    return style && this.#begin({ style, restart: first?.level, start: first?.start })
  }

  /** The list with this style that was begun last. */
  last(name: string | undefined): number | undefined {
    const style = this.#find(name)
    return style && this.#latest.get(style)
  }

  /** The number by which items of a list get the look of another style, if that is known. They are counted with the others. */
  withLook(number: number, name: string | undefined): number {
    const style = this.#find(name)
    const list = this.#listAt(number)
    const counted = list.counted ?? list
    if (!style || style === list.style) return number
    const looks = this.#looks.get(counted) ?? new Map<XmlElement, number>()
    this.#looks.set(counted, looks)
    const known = looks.get(style)
    if (known) return known
    const look = this.#lists.push({ style, counted })
    looks.set(style, look)
    return look
  }

  /** The list of items that have no style for lists, which begins with the first of them. */
  usualList(): number {
    return this.#latest.get(usualStyle) ?? this.#begin({ style: usualStyle })
  }

  /** The place of an item's first paragraph, which has the number or sign. */
  placeAt(number: number, level: number): ItemPlace {
    const style = elements(this.#listAt(number).style)[level]
    const isOlder = style !== undefined && !hasLabel(style)
    return {
      number,
      level,
      isNumbered: true,
      indents: style && readLevelIndents(style),
      stop: style && readStop(style),
      isOlder,
    }
  }

  /** The place of the other paragraphs of an item, below the text of the first. */
  placeBelow(number: number, level: number): ItemPlace {
    const place = this.placeAt(number, level)
    const left = Number(place.indents?.attributes['w:left'] ?? 0)
    return { ...place, isNumbered: false, indents: makeIndents(left) }
  }

  /** Has to hear of each item in order: the first one of a list says which level begins anew. */
  addItem(number: number, level: number): void {
    const list = this.#listAt(number)
    const counted = list.counted ?? list
    counted.restart ??= level
    counted.first ??= list
  }

  /** The list that all headings are items of, where those of this level have numbers. The first of these begins it. */
  ofHeadings(level: number): number | undefined {
    // In older files, the style has no name.
    const found =
      this.#styles.find('text:outline-style', outlineName) ??
      this.#styles.find('text:outline-style', '')
    const style = found && withAllLevels(found)
    if (!style || !elements(style)[level]?.attributes['style:num-format']) return undefined
    this.#headings ??= this.#begin({ style })
    return this.#headings
  }

  /** The next heading of this level has the number `start`. */
  restartHeadings({ level, start }: FirstNumber): void {
    const number = this.ofHeadings(level)
    if (number === undefined) return
    this.#headings = this.#begin({ style: this.#listAt(number).style, restart: level, start })
  }

  /**
   * `addPicture` gives the id by which the part refers to a picture. `tabStep` is the distance between tab stops, in 1/20
   * pt, in texts whose stops count from the indent.
   */
  makePart(addPicture: DrawingParts['addPicture'], tabStep?: number): XmlElement {
    const numbering = { definitions: this.#definitions, lists: this.#lists }
    return makeNumberingPart(numbering, { styles: this.#styles, addPicture, tabStep })
  }

  /** Numbers count from 1. */
  #listAt(number: number): NumberedList {
    return this.#lists[number - 1]!
  }

  #begin(list: NumberedList): number {
    const { style } = list
    if (!this.#definitions.has(style)) this.#definitions.set(style, this.#definitions.size + 1)
    const number = this.#lists.push(list)
    this.#latest.set(style, number)
    return number
  }

  #find(name: string | undefined): XmlElement | undefined {
    const style = name ? this.#styles.find('text:list-style', name) : undefined
    return style && withAllLevels(style)
  }
}
