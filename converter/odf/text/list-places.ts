import { elements, type XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { deepestLevel, hasHeadingNumber, outlineName } from './headings.ts'
import type { ListNumbering } from './list-numbering.ts'
import type { ListPlace } from './paragraph-indents.ts'

interface OpenList {
  /** as `ListNumbering` gives it; undefined where its style is unknown, or that of all headings */
  readonly number: number | undefined
  readonly style: string | undefined
  /** counted from 0; may be beyond `deepestLevel` */
  readonly level: number
  /** Whether the next paragraph is the first of its item, which alone has the number. */
  isFresh: boolean
}

/** Higher numbers come from damaged files. */
const highestStart = 32_767

/** The number that an item or heading begins with, if it names one */
function readStart({ attributes }: XmlElement): number | undefined {
  const start = Number(attributes['text:start-value'] ?? Number.NaN)
  return start >= 0 && start <= highestStart ? start : undefined
}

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
    /** the list of items that name a style, in a list without one */
    let ofItems: number | undefined
    const blocks = elements(element).flatMap(item => {
      const start = readStart(item)
      if (start !== undefined) {
        number = this.#lists.start(style, { level: Math.min(level, deepestLevel), start }) ?? number
      }
      // Single items may look like those of another list. They are counted with their own.
      const other = item.attributes['text:style-override']
      if (other && !number) ofItems ??= this.#lists.start(other)
      const counted = number ?? ofItems
      const own = other && counted ? this.#lists.withLook(counted, other) : number
      this.#open = { number: own, style, level, isFresh: item.name === 'text:list-item' }
      return writeItem(item)
    })
    // By now, `number` may be that of a list which an item began anew.
    const id = element.attributes['xml:id']
    if (id && number !== undefined) this.#byId.set(id, number)
    // An item that begins with another list has no number of its own: neither there nor at the text below that list.
    if (outer) outer.isFresh = false
    this.#open = outer
    return blocks
  }

  /** Writes an item that stands in no list element. It goes on with the list that it names, or with the last of its style. */
  writeItemAlone(item: XmlElement, writeItem: (item: XmlElement) => XmlElement[]): XmlElement[] {
    const outer = this.#open
    const { attributes } = item
    const style = attributes['text:style-name']
    const id = attributes['text:list-id']
    const level = Math.min(Math.max(1, Number(attributes['text:level']) || 1) - 1, deepestLevel)
    const number = this.#findList(item, level)
    if (id !== undefined && number !== undefined) this.#byId.set(id, number)
    this.#open = { number, style, level, isFresh: true }
    const blocks = writeItem(item)
    this.#open = outer
    return blocks
  }

  #findList(item: XmlElement, level: number): number | undefined {
    const { 'text:style-name': style, 'text:list-id': id } = item.attributes
    const start = readStart(item)
    if (start !== undefined) return this.#lists.start(style, { level, start })
    const known = id === undefined ? this.#lists.last(style) : this.#byId.get(id)
    return known === undefined ? this.#lists.start(style) : this.#lists.withLook(known, style)
  }

  /** For a text that has lists of its own, such as a note between the words of an item. */
  writeApart<Blocks>(write: () => Blocks): Blocks {
    const outer = this.#open
    this.#open = undefined
    const blocks = write()
    this.#open = outer
    return blocks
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
    if (number === undefined && heading === undefined) number = this.#lists.usualList()
    if (number === undefined) return undefined
    const ofStyle = this.#styles.attributeOf('paragraph', paragraphStyle, 'style:list-style-name')
    const isOfStyle = list.number === undefined || list.style === ofStyle
    if (!list.isFresh) return { ...this.#lists.placeBelow(number, level), isOfStyle }
    list.isFresh = false
    return { ...this.#lists.placeAt(number, level), isOfStyle }
  }

  #placeAmongHeadings(element: XmlElement, heading: number | undefined): ListPlace | undefined {
    const { attributes } = element
    if (heading === undefined || attributes['text:is-list-header'] === 'true') return undefined
    if (!hasHeadingNumber(attributes['text:style-name'], this.#styles)) return undefined
    if (attributes['text:restart-numbering'] === 'true') {
      const start = attributes['text:start-value'] === undefined ? 1 : readStart(element)
      if (start !== undefined) this.#lists.restartHeadings({ level: heading, start })
    }
    const number = this.#lists.ofHeadings(heading)
    return number === undefined
      ? undefined
      : { ...this.#lists.placeAt(number, heading), isOfStyle: true }
  }

  /** The list that a paragraph's style names, for items of a list without a style. Begins it with the first of them. */
  #listOf(paragraphStyle: string | undefined): number | undefined {
    const style = this.#styles.attributeOf('paragraph', paragraphStyle, 'style:list-style-name')
    if (!style) return undefined
    const known = this.#ofParagraphs.get(style)
    if (known !== undefined) return known
    const number = this.#lists.start(style)
    if (number !== undefined) this.#ofParagraphs.set(style, number)
    return number
  }
}
