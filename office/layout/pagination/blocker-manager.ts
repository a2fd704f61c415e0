import type { Node } from '#office/model/nodes/node.ts'
import type { GeometryPlugin } from '#office/view/plugins/geometry.ts'
import { type Blocker, type FloatingRect, type PageBlockers, PageStore } from './page-store.ts'
import type { PaginateContext } from './paginate-context.ts'

export interface PagePosition {
  readonly index: number
  /** px from the top of that page */
  readonly inner: number
}

/** What blockers need to know of the pages and of the drawings. */
export interface BlockerSources {
  getPageContentHeight(index: number): number
  /** The page on which a drawing begins. `top` is px through the content areas of all pages, one below the other. */
  findPage(top: number): PagePosition
  getGeometry(): Pick<GeometryPlugin, 'getGeometryInfo'> | undefined
  /** The layout of pages is another one: all floating drawings have to be placed again. */
  relocateDrawings(): void
}

/**
 * Has text keep clear of the drawings that float over the pages, each with their whole width to itself. Editors that
 * use this engine make such documents. Those that the converter makes of files have no such drawings: there, text
 * flows around an `Obstacle`.
 *
 * The engine comes in by `update`, `resizePage`, `relocateBeyond` and the questions. The steps of `update` are open to apps
 * that embed the engine.
 */
export class BlockerManager {
  readonly #store: PageStore
  /** by the drawings' ids: where each was drawn. Blockers are made of these again when the pages get another layout. */
  readonly #rects = new Map<string, FloatingRect>()
  /** by the drawings' ids */
  readonly #blockers = new Map<string, Blocker>()
  readonly #sources: BlockerSources

  constructor(sources: BlockerSources) {
    this.#sources = sources
    this.#store = new PageStore(index => sources.getPageContentHeight(index))
  }

  update(context: PaginateContext): void {
    const { added, removed } = this.findChangedFloatingDrawingIds(context)
    this.updateFloatingDrawings(added, removed)
    this.updateBlockers(context, added, removed)
    this.#store.update()
  }

  getBlocker(id: string): Blocker | undefined {
    return this.#blockers.get(id)
  }

  getPageBlocker(index: number): PageBlockers | undefined {
    return this.#store.getPage(index)
  }

  ensurePageBlocker(index: number): PageBlockers {
    return this.#store.ensurePage(index)
  }

  /** The page has a higher or lower content area than before. */
  resizePage(index: number): void {
    this.#store.setPageDirty(index)
    this.#store.update()
  }

  findChangedFloatingDrawingIds(context: PaginateContext) {
    const added = idsOf(context.getCollectedFloatingDrawings())
    const current = new Set(floatingIds(context.getRootNode()))
    const before = context.getOldRootNode()
    const removed = before ? floatingIds(before).filter(id => !current.has(id)) : []
    return { added, removed }
  }

  updateFloatingDrawings(added: readonly string[], removed: readonly string[]): void {
    for (const id of removed) this.removeFloatingDrawing(id)
    for (const id of added) this.addFloatingDrawing(id)
  }

  /** Whether drawings are on a page after the given number of pages. */
  reachesOver(pageCount: number): boolean {
    return this.#findBeyond(pageCount).length > 0
  }

  /** Places these drawings again, now that there is a page for them. */
  relocateBeyond(context: PaginateContext, pageCount: number): void {
    for (const { id } of this.#findBeyond(pageCount)) this.addBlocker(context, id)
    this.#store.update()
    this.#sources.relocateDrawings()
  }

  #findBeyond(pageCount: number): readonly Blocker[] {
    return [...this.#blockers.values()].filter(({ page_index }) => page_index >= pageCount)
  }

  addFloatingDrawing(id: string): void {
    this.removeFloatingDrawing(id)
    const rect = this.#sources.getGeometry()?.getGeometryInfo(id)?.getClientPaddingRect()
    if (!rect || !Number.isFinite(rect.t) || !Number.isFinite(rect.b)) return
    this.#rects.set(id, { left: rect.l, top: rect.t, right: rect.r, bottom: rect.b })
  }

  /** Forgets where it was drawn. The pages keep its room free until `removeBlocker`. */
  removeFloatingDrawing(id: string): void {
    this.#rects.delete(id)
  }

  updateBlockers(
    context: PaginateContext,
    added: readonly string[],
    removed: readonly string[],
  ): void {
    if (!context.isPageLayoutChanged()) {
      for (const id of removed) this.removeBlocker(context, id)
      for (const id of added) this.addBlocker(context, id)
      return
    }
    this.#store.reset()
    for (const id of [...this.#blockers.keys()]) this.removeBlocker(context, id)
    for (const id of this.#rects.keys()) this.addBlocker(context, id)
    this.#sources.relocateDrawings()
  }

  addBlocker(context: PaginateContext, id: string): void {
    this.removeBlocker(context, id)
    const rect = this.#rects.get(id)
    if (!rect) return
    const blocker = this.createBlocker(id, rect)
    this.#blockers.set(id, blocker)
    context.addDirtyPages(blocker.page_index)
    this.#store.addBlocker(blocker)
  }

  removeBlocker(context: PaginateContext, id: string): void {
    const blocker = this.#blockers.get(id)
    if (!blocker) return
    this.#blockers.delete(id)
    context.addDirtyPages(blocker.page_index)
    this.#store.removeBlocker(blocker)
  }

  createBlocker(id: string, rect: FloatingRect): Blocker {
    const { index, inner } = this.#sources.findPage(rect.top)
    const inner_bottom = inner + Math.max(rect.bottom - rect.top, 0)
    return { id, rect, page_index: index, inner_top: inner, inner_bottom }
  }
}

/** The ids of all drawings that float, which the document keeps apart from its text. */
function floatingIds(doc: Node): string[] {
  const store = doc.getContent().find(child => child.is('Invisible'))
  return idsOf(store?.getContent() ?? [])
}

/** A drawing without an id can't be found again, so it keeps no room free. */
const idsOf = (drawings: readonly Node[]): string[] =>
  drawings.flatMap(drawing => drawing.getAttrValue<string>('id') || [])
