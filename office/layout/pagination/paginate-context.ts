import type { Node } from '#office/model/nodes/node.ts'

/** What one drawing changed, collected until its pages are made. */
export class PaginateContext {
  readonly doc: Node
  readonly oldDoc: Node | undefined
  /** the document node, once it was drawn */
  update_doc: Node | undefined
  /** the node with the headers, footers and the page number, once it was drawn */
  update_page_decorate: Node | undefined
  /** the headers, footers and page numbers that changed */
  update_decorators: readonly Node[] = []
  /** More blocks follow in a later slice. */
  hasMore = false
  readonly #floatingDrawings: Node[] = []
  readonly #dirtyPages = new Set<number>()
  #isLayoutChanged = false
  #areAllDirty = false

  constructor(doc: Node, oldDoc?: Node) {
    this.doc = doc
    this.oldDoc = oldDoc
  }

  getRootNode(): Node {
    return this.doc
  }

  getOldRootNode(): Node | undefined {
    return this.oldDoc
  }

  /** Once the dirty pages are filled: these alone are forgotten. */
  reset(): void {
    this.#areAllDirty = false
    this.#dirtyPages.clear()
  }

  /**
   * Whether headers, footers or page numbers changed since it was last asked. Who hears of it goes through all
   * pages, which is too much for every slice of a drawing.
   */
  takeDecorateUpdate(): boolean {
    const isUpdated = this.update_page_decorate !== undefined || this.update_decorators.length > 0
    this.update_page_decorate = undefined
    this.update_decorators = []
    return isUpdated
  }

  collectFloatingDrawings(drawing: Node): void {
    this.#floatingDrawings.push(drawing)
  }

  getCollectedFloatingDrawings(): readonly Node[] {
    return this.#floatingDrawings
  }

  /** The room for text is another one on some pages. */
  isPageLayoutChanged(): boolean {
    return this.#isLayoutChanged
  }

  setPageLayoutChanged(): void {
    this.#isLayoutChanged = true
  }

  isPagesAllDirty(): boolean {
    return this.#areAllDirty
  }

  setPagesAllDirty(): void {
    this.#areAllDirty = true
  }

  /** Many are added one by one: a call doesn't take as many arguments as a long text has pages. */
  addDirtyPages(...indexes: readonly number[]): void {
    for (const index of indexes) this.#dirtyPages.add(index)
  }

  /** In ascending order; none when all are dirty. */
  getDirtyPages(): number[] {
    return this.#areAllDirty ? [] : [...this.#dirtyPages].sort((a, b) => a - b)
  }
}
