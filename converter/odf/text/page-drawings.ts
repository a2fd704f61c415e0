import { elements, type XmlElement } from '../../xml/xml-element.ts'

/**
 * What belongs to a page instead of a paragraph, until one stands there: modern files know no other
 * place for it. Files tell where their pages end, as they were when they were saved.
 */
export class PageDrawings {
  readonly #waiting: { readonly page: number; readonly runs: readonly XmlElement[] }[] = []
  /** 0 before the first paragraph, which may itself begin a page */
  #page = 0

  add(page: number, runs: readonly XmlElement[]): void {
    if (runs.length > 0) this.#waiting.push({ page, runs })
  }

  endPage(): void {
    this.#page += 1
  }

  /** For a paragraph on the current page. */
  take(): XmlElement[] {
    if (this.#waiting.length === 0) return []
    this.#page = Math.max(this.#page, 1)
    const taken = this.#waiting.filter(({ page }) => page <= this.#page)
    const kept = this.#waiting.filter(({ page }) => page > this.#page)
    this.#waiting.splice(0, this.#waiting.length, ...kept)
    return taken.flatMap(({ runs }) => runs)
  }

  takeAll(): XmlElement[] {
    return this.#waiting.splice(0).flatMap(({ runs }) => runs)
  }
}

/** Links are only wrapped around what stands somewhere. */
const isLink = ({ name }: XmlElement) => name === 'draw:a'

/** What stands among the blocks of a text belongs to a page, also where it doesn't say so. */
export function onPage(drawing: XmlElement): XmlElement {
  if (isLink(drawing)) return { ...drawing, children: elements(drawing).map(onPage) }
  return { ...drawing, attributes: { 'text:anchor-type': 'page', ...drawing.attributes } }
}

/** counted from 1 */
export function pageOf(drawing: XmlElement): number {
  const { attributes } = isLink(drawing) ? (elements(drawing)[0] ?? drawing) : drawing
  return Number(attributes['text:anchor-page-number']) || 1
}
