import type { EventBus, PDFFindController } from 'pdfjs-dist/web/pdf_viewer.mjs'

/** What the event "orliscrolltoselectedmatch" brings. */
export interface SelectedMatch {
  readonly pageIndex: number
  /** the text element in which the match begins */
  readonly matchDiv: HTMLElement
}

/** What the library's search says in place of a page when the marks of all have changed. */
const allPages = -1

/** A part of one text element that belongs to a match. */
interface MarkedPart {
  readonly from: number
  readonly to: number
  readonly selected: boolean
}

interface Options {
  readonly findController: PDFFindController
  readonly eventBus: EventBus
  readonly pageIndex: number
}

/** Marks what the search has found in the text layer of one page. The layer switches it on and off. */
export class PdfTextHighlighter {
  readonly #findController: PDFFindController
  readonly #eventBus: EventBus
  readonly #pageIndex: number

  /** The text elements and their texts, in the order of the page's text. */
  #elements: readonly HTMLElement[] = []
  #texts: readonly string[] = []
  readonly #marked = new Set<number>()
  #listening: AbortController | null = null

  constructor({ findController, eventBus, pageIndex }: Options) {
    this.#findController = findController
    this.#eventBus = eventBus
    this.#pageIndex = pageIndex
  }

  setTextMapping(elements: readonly HTMLElement[], texts: readonly string[]): void {
    this.#elements = elements
    this.#texts = texts
  }

  enable(): void {
    if (this.#listening) return
    this.#listening = new AbortController()
    this.#eventBus.on(
      'updatetextlayermatches',
      ({ pageIndex }: { pageIndex: number }) => {
        if (pageIndex === this.#pageIndex || pageIndex === allPages) this.#update()
      },
      { signal: this.#listening.signal },
    )
    this.#update()
  }

  disable(): void {
    this.#listening?.abort()
    this.#listening = null
    this.#clear()
  }

  #update(): void {
    this.#clear()
    const { highlightMatches, pageMatches, pageMatchesLength, selected } = this.#findController
    const starts: readonly number[] = pageMatches?.[this.#pageIndex] ?? []
    if (!highlightMatches || starts.length === 0) return
    const lengths: readonly number[] = pageMatchesLength![this.#pageIndex]
    const selectedIndex = selected?.pageIdx === this.#pageIndex ? selected.matchIdx : -1

    const parts = this.#locate(starts, lengths, selectedIndex)
    for (const [index, partsOfElement] of parts) this.#mark(index, partsOfElement)
    for (const [index, partsOfElement] of parts) {
      if (!partsOfElement.some(part => part.selected)) continue
      const match: SelectedMatch = { pageIndex: this.#pageIndex, matchDiv: this.#elements[index]! }
      this.#eventBus.dispatch('orliscrolltoselectedmatch', match)
      return
    }
  }

  /** The marked parts by text element. Both matches and elements lie in order: one pass finds all. */
  #locate(
    starts: readonly number[],
    lengths: readonly number[],
    selectedIndex: number,
  ): Map<number, MarkedPart[]> {
    const parts = new Map<number, MarkedPart[]>()
    let element = 0
    let elementStart = 0
    starts.forEach((start, match) => {
      const end = start + lengths[match]!
      while (element < this.#texts.length && elementStart + this.#texts[element]!.length <= start) {
        elementStart += this.#texts[element]!.length
        element += 1
      }
      // The next match may begin in the element in which this one ends, so the place is kept.
      let offset = elementStart
      for (let index = element; index < this.#texts.length && offset < end; index++) {
        const { length } = this.#texts[index]!
        const from = Math.max(0, start - offset)
        const to = Math.min(length, end - offset)
        offset += length
        if (from >= to) continue
        const ofElement = parts.get(index) ?? []
        ofElement.push({ from, to, selected: match === selectedIndex })
        parts.set(index, ofElement)
      }
    })
    return parts
  }

  #mark(index: number, parts: readonly MarkedPart[]): void {
    const text = this.#texts[index]!
    const nodes: (string | HTMLElement)[] = []
    let end = 0
    for (const { from, to, selected } of parts) {
      const mark = document.createElement('span')
      mark.className = selected ? 'highlight selected' : 'highlight'
      mark.textContent = text.slice(from, to)
      nodes.push(text.slice(end, from), mark)
      end = to
    }
    this.#elements[index]!.replaceChildren(...nodes, text.slice(end))
    this.#marked.add(index)
  }

  #clear(): void {
    for (const index of this.#marked) this.#elements[index]!.textContent = this.#texts[index]!
    this.#marked.clear()
  }
}
