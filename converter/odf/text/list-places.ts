import { elements, type XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { deepestLevel, hasHeadingNumber, outlineName } from './headings.ts'
import type { ListNumbering } from './list-numbering.ts'
import type { ListPlace } from './paragraph-properties.ts'

export interface OpenList {
  readonly number: number | undefined
  readonly style: string | undefined
  readonly level: number
  /** The first paragraph of an item alone has its number. */
  isFresh: boolean
}

/** Higher ones are left from damaged files. */
const highestStart = 32_767

/** Follows a text through its lists, and gives each paragraph its place there. */
export class ListPlaces {
  readonly #styles: OdfStyles
  readonly #lists: ListNumbering
  #open: OpenList | undefined
  readonly #byId = new Map<string, number>()
  /** by the style that paragraphs name for their lists */
  readonly #ofParagraphs = new Map<string, number>()

  constructor(styles: OdfStyles, lists: ListNumbering) {
    this.#styles = styles
    this.#lists = lists
  }

  /** `writeItem` writes what stands in an item. */
  writeList(element: XmlElement, writeItem: (item: XmlElement) => XmlElement[]): XmlElement[] {
    const outer = this.#open
    const style = element.attributes['text:style-name'] ?? outer?.style
    let number = outer?.number
    if (!outer || style !== outer.style) number = this.#start(element, style) ?? number
    const level = outer ? outer.level + 1 : 0
    /** the list of those items that name a style, where it has none itself */
    let ofItems: number | undefined
    const blocks = elements(element).flatMap(item => {
      const start = Number(item.attributes['text:start-value'] ?? Number.NaN)
      if (start >= 0 && start <= highestStart) {
        number = this.#lists.start(style, Math.min(level, deepestLevel), start) ?? number
      }
      // Single items may look like those of other lists, but count on.
      const other = item.attributes['text:style-override']
      if (other && !number) ofItems ??= this.#lists.start(other)
      const counted = number ?? ofItems
      const own = other && counted ? this.#lists.withLook(counted, other) : number
      this.#open = { number: own, style, level, isFresh: item.name === 'text:list-item' }
      return writeItem(item)
    })
    // Items may have begun it anew.
    const id = element.attributes['xml:id']
    if (id && number !== undefined) this.#byId.set(id, number)
    // An item that begins with a list has no number of its own, neither there nor at the text below.
    if (outer) outer.isFresh = false
    this.#open = outer
    return blocks
  }

  /** A paragraph that is an item by itself counts on where it names the same list as others, or the same style. */
  writeItemAlone(item: XmlElement, writeItem: (item: XmlElement) => XmlElement[]): XmlElement[] {
    const outer = this.#open
    const { attributes } = item
    const style = attributes['text:style-name']
    const id = attributes['text:list-id']
    const level = Math.min(Math.max(1, Number(attributes['text:level']) || 1) - 1, deepestLevel)
    const start = Number(attributes['text:start-value'] ?? Number.NaN)
    const known = id === undefined ? this.#lists.last(style) : this.#byId.get(id)
    const number =
      start >= 0 && start <= highestStart
        ? this.#lists.start(style, level, start)
        : known === undefined
          ? this.#lists.start(style)
          : this.#lists.withLook(known, style)
    if (id !== undefined && number !== undefined) this.#byId.set(id, number)
    this.#open = { number, style, level, isFresh: true }
    const blocks = writeItem(item)
    this.#open = outer
    return blocks
  }

  /** For a text that has lists of its own. Gives what `goBack` takes behind it. */
  leave(): OpenList | undefined {
    const left = this.#open
    this.#open = undefined
    return left
  }

  goBack(left: OpenList | undefined): void {
    this.#open = left
  }

  /** The place of the next paragraph. `heading` is its level, if it has one. */
  take(
    element: XmlElement,
    style: string | undefined,
    heading: number | undefined,
  ): ListPlace | undefined {
    const place = this.#takeInList(style, heading) ?? this.#placeAmongHeadings(element, heading)
    if (place?.isNumbered) this.#lists.addItem(place.number, place.level)
    return place
  }

  /** Lists may go on where another one ended. */
  #start({ attributes }: XmlElement, style: string | undefined): number | undefined {
    // Headings have the numbers of their level, whatever list stands around them.
    if (style === outlineName) return undefined
    const before = attributes['text:continue-list']
    const named = before ? this.#byId.get(before) : undefined
    const continued =
      named !== undefined
        ? this.#lists.withLook(named, style)
        : attributes['text:continue-numbering'] === 'true' && this.#lists.last(style)
    return continued || this.#lists.start(style)
  }

  #takeInList(
    paragraphStyle: string | undefined,
    heading: number | undefined,
  ): ListPlace | undefined {
    const list = this.#open
    if (!list) return undefined
    const level = Math.min(list.level, deepestLevel)
    if (!list.isFresh && heading !== undefined) return undefined
    let number = list.number ?? this.#listOf(paragraphStyle)
    // Headings have the numbers of their level instead.
    if (number === undefined && heading === undefined) number = this.#lists.usual
    if (number === undefined) return undefined
    const ofStyle = this.#styles.attributeOf('paragraph', paragraphStyle, 'style:list-style-name')
    const isOfStyle = list.number === undefined || list.style === ofStyle
    if (!list.isFresh) return { ...this.#lists.placeBelow(number, level), isOfStyle }
    list.isFresh = false
    return { ...this.#lists.placeAt(number, level), isOfStyle }
  }

  #placeAmongHeadings(
    { attributes }: XmlElement,
    heading: number | undefined,
  ): ListPlace | undefined {
    if (heading === undefined || attributes['text:is-list-header'] === 'true') return undefined
    if (!hasHeadingNumber(attributes['text:style-name'], this.#styles)) return undefined
    const start = Number(attributes['text:start-value'] ?? 1)
    if (attributes['text:restart-numbering'] === 'true' && start >= 0 && start <= highestStart) {
      this.#lists.restartHeadings(heading, start)
    }
    const number = this.#lists.ofHeadings(heading)
    return number === undefined
      ? undefined
      : { ...this.#lists.placeAt(number, heading), isOfStyle: true }
  }

  /** A list without a style looks as its paragraphs say. */
  #listOf(paragraphStyle: string | undefined): number | undefined {
    const style = this.#styles.attributeOf('paragraph', paragraphStyle, 'style:list-style-name')
    const known = style && this.#ofParagraphs.get(style)
    if (!style || known) return known || undefined
    const number = this.#lists.start(style)
    if (number !== undefined) this.#ofParagraphs.set(style, number)
    return number
  }
}
