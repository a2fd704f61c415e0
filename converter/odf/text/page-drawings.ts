import { elements, type XmlElement } from '../../xml/xml-element.ts'

/**
 * Drawings that belong to a page, not to a paragraph. Modern files have no such drawings, so each waits for the first
 * paragraph on its page. Where pages end, files note when they are saved.
 */
export class PageDrawings {
  #waiting: { readonly page: number; readonly runs: readonly XmlElement[] }[] = []
  /** 0 before the first paragraph, which may itself begin a page */
  #page = 0
  /** Whether any may be for the current page. Most paragraphs have nothing to look for. */
  #mayBeDue = false

  add(page: number, runs: readonly XmlElement[]): void {
    if (runs.length > 0) this.#waiting.push({ page, runs })
    this.#mayBeDue = true
  }

  endPage(): void {
    this.#page += 1
    this.#mayBeDue = true
  }

  /** For a paragraph on the current page. */
  take(): XmlElement[] {
    if (this.#waiting.length === 0 || !this.#mayBeDue) return []
    this.#mayBeDue = false
    this.#page = Math.max(this.#page, 1)
    const taken = this.#waiting.filter(({ page }) => page <= this.#page)
    this.#waiting = this.#waiting.filter(({ page }) => page > this.#page)
    return taken.flatMap(({ runs }) => runs)
  }

  takeAll(): XmlElement[] {
    return this.#waiting.splice(0).flatMap(({ runs }) => runs)
  }
}

/** Links are only wrapped around what stands somewhere. */
const isLink = ({ name }: XmlElement) => name === 'draw:a'

/** A drawing between the paragraphs of a text belongs to a page, also where it doesn't say so. */
export function onPage(drawing: XmlElement): XmlElement {
  if (isLink(drawing)) return { ...drawing, children: elements(drawing).map(onPage) }
  return { ...drawing, attributes: { 'text:anchor-type': 'page', ...drawing.attributes } }
}

/** counted from 1 */
export function pageOf(drawing: XmlElement): number {
  const { attributes } = isLink(drawing) ? (elements(drawing)[0] ?? drawing) : drawing
  return Number(attributes['text:anchor-page-number']) || 1
}
