import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import {
  cssListStyleToNumFmt,
  htmlOlTypeToNumFmt,
  htmlUlTypeToBulletFormat,
} from '../formats/html-list-styles.ts'
import { defaultBulletFormat, defaultListText } from '../formats/list-formats.ts'
import type { ListLevelJson } from '../level-attrs.ts'
import { ListStore, type StoredList } from '../list-store.ts'

export interface ParsedItem {
  readonly node: Element
  /** no paragraph has taken the item's marker yet */
  marker: boolean
  /** of that paragraph */
  readonly attrs: AttrValues
}

type GrowingLevel = { -readonly [K in keyof ListLevelJson]: ListLevelJson[K] }

/** Follows a walk over HTML. */
export class ListItemStore extends ListStore<Element> {
  /** of the open lists that the walk is in an item of */
  readonly #items = new Map<StoredList<Element>, ParsedItem>()

  protected override getNodeType(element: Element): string {
    const tag = element.localName.toLowerCase()
    if (tag === 'ul' || tag === 'ol') return 'list'
    if (tag === 'li') return 'item'
    return element.getAttribute('orliedit') === 'true' ? 'container' : ''
  }

  protected override getListType(element: Element): 'ol' | 'ul' {
    return element.localName.toLowerCase() === 'ol' ? 'ol' : 'ul'
  }

  override add(element: Element): void {
    const kind = this.getNodeType(element)
    if (kind === 'item') {
      this.addItem(element)
    } else if (kind !== '') {
      // An item that begins with a list of its own has no marker.
      this.consumeItem()
      super.add(element)
    }
  }

  override remove(element: Element): void {
    if (this.getNodeType(element) === 'item') this.removeItem(element)
    else super.remove(element)
  }

  getItem(): ParsedItem | null {
    const list = this.getList()
    return (list && this.#items.get(list)) ?? null
  }

  addItem(element: Element): void {
    const list = this.getList()
    if (list && !this.#items.has(list)) this.#items.set(list, this.createItem(element))
  }

  removeItem(element: Element): void {
    const list = this.getList()
    if (list && this.getItem()?.node === element) this.#items.delete(list)
  }

  protected createItem(element: Element): ParsedItem {
    return { node: element, marker: true, attrs: {} }
  }

  /** Takes the marker of the current item. False when it was taken before, or there is no item. */
  consumeItem(): boolean {
    const item = this.getItem()
    if (!item?.marker) return false
    item.marker = false
    return true
  }

  /** What the list says, and over it what its first item does. */
  protected override createListConfig(element: Element, level: number): ListLevelJson {
    const config: GrowingLevel = {}
    const firstItem = [...element.children].find(child => this.getNodeType(child) === 'item')
    for (const source of firstItem ? [element, firstItem] : [element]) {
      this.fillListConfigFormat(config, source, level)
      this.fillListConfigStart(config, source)
    }
    return config
  }

  protected fillListConfigFormat(config: GrowingLevel, element: Element, level: number): void {
    const format = formatOf(element)
    if (!format) return
    config.format = format
    config.text = defaultListText(format, level)
  }

  protected fillListConfigStart(config: GrowingLevel, element: Element): void {
    const attr = this.getNodeType(element) === 'item' ? 'value' : 'start'
    const start = Number.parseInt(element.getAttribute(attr) ?? '', 10)
    if (Number.isNaN(start)) return
    // Lists begin with 1 unless they say otherwise.
    if (start === 1) delete config.start
    else config.start = start
  }
}

function formatOf(element: Element): string | undefined {
  const style = 'style' in element ? (element as HTMLElement).style.listStyleType : ''
  const styled = cssListStyleToNumFmt.get(style)
  if (styled) return styled
  const type = element.getAttribute('type') ?? ''
  const tag = element.localName.toLowerCase()
  if (tag === 'ol') return htmlOlTypeToNumFmt.get(type) ?? 'decimal'
  return tag === 'ul' ? (htmlUlTypeToBulletFormat.get(type) ?? defaultBulletFormat) : undefined
}
