import type { XmlElement } from '../../xml/xml-element.ts'
import type { DrawingSource } from '../drawing-source.ts'

/** Keeps what was read of the diagrams of each page, as many frames may show the same one. */
export class KnownOfPage<Found> {
  readonly #names: readonly string[]
  /** by the page's relationships, which are one object for all that stands on it */
  readonly #pages = new WeakMap<object, Map<string, Found>>()

  /** `names` are the attributes of a frame's `dgm:relIds` that name the parts which are read. */
  constructor(...names: readonly string[]) {
    this.#names = names
  }

  find(ids: XmlElement, { relationships }: DrawingSource, read: () => Found): Found {
    const ofPage = this.#pages.get(relationships) ?? new Map<string, Found>()
    this.#pages.set(relationships, ofPage)
    const key = JSON.stringify(this.#names.map(name => ids.attributes[name]))
    const found = ofPage.has(key) ? ofPage.get(key)! : read()
    ofPage.set(key, found)
    return found
  }
}
