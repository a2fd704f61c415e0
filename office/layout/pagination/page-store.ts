/** A floating drawing, which keeps the whole width of the page free of text. */
export interface Blocker {
  readonly id: string
  readonly rect: FloatingRect
  /** the page that its top is on, maybe one that doesn't exist */
  readonly page_index: number
  /** px from the top of that page's content area */
  readonly inner_top: number
  readonly inner_bottom: number
}

/** px, the vertical ones counted through the content areas of all pages */
export interface FloatingRect {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

/** A free band of a page's content area: px from its top. */
export type SubPage = readonly [top: number, bottom: number]

export interface PageBlockers {
  readonly subpages: readonly SubPage[]
  /** in ascending order of their tops */
  readonly blockers: readonly Blocker[]
  /** px where the lowest one ends; 0 without any */
  readonly blocker_bottom: number
}

/** What is free on each page between the drawings that float over it, as of the last `update`. */
export class PageStore {
  readonly #pages = new Map<number, PageBlockers>()
  readonly #blockers = new Map<number, Set<Blocker>>()
  readonly #dirty = new Set<number>()
  readonly #getContentHeight: (index: number) => number

  constructor(getContentHeight: (index: number) => number) {
    this.#getContentHeight = getContentHeight
  }

  getPage(index: number): PageBlockers | undefined {
    return this.#pages.get(index)
  }

  ensurePage(index: number): PageBlockers {
    const known = this.#pages.get(index)
    if (known) return known
    const page = this.createPage(index)
    this.#pages.set(index, page)
    return page
  }

  createPage(index: number): PageBlockers {
    const subpages = [this.createSubPage(0, this.#getContentHeight(index))]
    return { subpages, blockers: [], blocker_bottom: 0 }
  }

  createSubPage(top: number, bottom: number): SubPage {
    return [top, bottom]
  }

  setPageDirty(index: number): void {
    this.#dirty.add(index)
  }

  /** False for one that is there already. */
  addBlocker(blocker: Blocker): boolean {
    const index = blocker.page_index
    const blockers = this.#blockers.get(index) ?? new Set()
    if (blockers.has(blocker)) return false
    this.#blockers.set(index, blockers.add(blocker))
    this.ensurePage(index)
    this.setPageDirty(index)
    return true
  }

  /** False for one that isn't there. */
  removeBlocker(blocker: Blocker): boolean {
    const isRemoved = this.#blockers.get(blocker.page_index)?.delete(blocker) ?? false
    if (isRemoved) this.setPageDirty(blocker.page_index)
    return isRemoved
  }

  /** Finds the free bands of the pages whose blockers changed. */
  update(): void {
    for (const index of this.#dirty) {
      const blockers = [...(this.#blockers.get(index) ?? [])]
      blockers.sort((a, b) => a.inner_top - b.inner_top)
      this.#pages.set(index, this.#divide(blockers, this.#getContentHeight(index)))
    }
    this.#dirty.clear()
  }

  #divide(blockers: readonly Blocker[], height: number): PageBlockers {
    const subpages: SubPage[] = []
    let end = 0
    for (const { inner_top, inner_bottom } of blockers) {
      if (inner_bottom <= end) continue
      if (end < inner_top) subpages.push(this.createSubPage(end, inner_top))
      // The first band is always at the top, even if nothing fits there.
      else if (end === 0) subpages.push(this.createSubPage(0, 0))
      end = inner_bottom
    }
    if (end < height) subpages.push(this.createSubPage(end, height))
    return { subpages, blockers, blocker_bottom: end }
  }

  reset(): void {
    this.#pages.clear()
    this.#blockers.clear()
    this.#dirty.clear()
  }
}
