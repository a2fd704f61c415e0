/*
 * Puts copies of absolutely anchored drawings onto the pages and remembers where each one went.
 * Events of drawing, paging and line layout end in `scheduleLocateFloatings`, which gathers ids
 * until the flush; the handler then looks those drawings up in the document, and `locateFloating`
 * swaps the old copy for a new one. The resulting items are the state that the getters read, and
 * `floatingChange` goes out whenever one is set or deleted. Removal takes another way: a change of
 * the drawings' container only sets a flag, and the next draw drops items that the document no
 * longer has.
 */
import type { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import { Subscription } from '#office/model/lists/handler-list.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { PageType } from '#office/schema/containers/page.ts'
import type { FlushScheduler } from '#office/view/core/flush/flush-scheduler.ts'
import {
  EditorPlugin,
  type PluginSubscriptions,
} from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import type { PagePosition } from '../pagination/blocker-manager.ts'
import { ActiveDrawing } from './active-drawing.ts'
import { cloneDrawing, floatingClass } from './clone-drawing.ts'

declare module '#office/view/core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly floating: FloatingPlugin
  }
}

declare module '#office/view/core/view/view-events.ts' {
  interface ViewListeners {
    /** null: the drawing has gone */
    floatingChange: (id: string, info: DrawingGeometryInfo | null) => void
  }
}

export interface FloatingItem {
  /** where the document has the drawing: on the pages' content areas, one below the other */
  readonly info: DrawingGeometryInfo
  /** where it is in the view */
  readonly clientInfo: DrawingGeometryInfo
  /**
   * Kept also while there is no such page, so that `onPageCountChange` can find the drawing once
   * the page comes.
   */
  readonly pageIndex: number
  /** the copy on the page; absent while there is no such page */
  readonly dom: HTMLElement | undefined
}

/**
 * The place's `index` is the page, and its `inner` becomes the copy's top there.
 */
interface FloatingLocation extends PagePosition {
  readonly clientInfo: DrawingGeometryInfo
}

/** Some drawings by their ids, or all. */
type DrawingIds = ReadonlySet<string> | true

/**
 * Written on the copies, so that the order of those already on a page can be read from the DOM
 * alone.
 */
const orderAttr = 'data-graph-order'

/**
 * Shows floating drawings. The document keeps them in a container of their own, where they are drawn and
 * never seen: each page gets copies of those whose tops lie on it.
 */
export class FloatingPlugin extends EditorPlugin {
  static override readonly pluginName = 'floating'
  /**
   * The fields below fetch three of these during construction and take them as present, so they
   * must exist by then.
   */
  static override readonly pluginDependency: readonly PluginName[] = [
    'draw',
    'geometry',
    'image_loader',
    'paginator',
  ]

  static override get pluginSubscriptions(): PluginSubscriptions {
    return { floatingChange: new Subscription() }
  }

  readonly draw = this.pm.getPlugin('draw')!
  readonly geometry = this.pm.getPlugin('geometry')!
  readonly paginator = this.pm.getPlugin('paginator')!
  readonly #items = new Map<string, FloatingItem>()
  /**
   * Requests made before a flush are merged, so a drawing that changed several times is placed
   * once.
   */
  readonly #scheduler: FlushScheduler = this.pm.createFlushScheduler({
    actions: {
      locateFloatings: {
        merger: mergeIds,
        handler: data => this.handleChangedFloatingIds(data as DrawingIds),
      },
    },
  })
  #active: ActiveDrawing | undefined
  /** Drawings may have been removed from the document since it was drawn. */
  #isTrimming = false

  override bindEvents(): void {
    const { draw, pm: view } = this
    this.bindEvent(draw, 'redraw', this.relocateAll, this, { checker: 'EditArea' })
    this.bindEvent(draw, 'change', this.scheduleLocateFloatings, this, { checker: 'Drawing' })
    this.bindEvent(draw, 'change', this.onInvisibleChange, this, { checker: 'Invisible' })
    this.bindEvent(view, 'draw', this.onDraw, this)
    this.bindEvent(view, 'pageCountChange', this.onPageCountChange, this)
    this.bindEvent(view, 'paginationModeChange', this.onPaginationModeChange, this)
    // Only editors follow an active drawing; in other modes `scheduleUpdateActiveFloating` does
    // nothing.
    if (view.getMode() === 'editor') this.#active = new ActiveDrawing(this)
    if (view.getPlugin('line')) this.bindEvent(view, 'lineDomUpdate', this.onLineDomUpdate, this)
  }

  /**
   * Only takes a note. However many changes come before the next draw, the items are compared with
   * the document once.
   */
  onInvisibleChange(): void {
    this.#isTrimming = true
  }

  onDraw(): void {
    if (this.#isTrimming) this.trimFloatingItems()
    this.#isTrimming = false
  }

  /**
   * The pages between the two counts are those that came or went. From 3 to 5, or back from 5 to
   * 3, these are the indexes 3 and 4: drawings there get a copy or lose theirs, and the others
   * stay untouched.
   */
  onPageCountChange(count: number, old: number): void {
    const first = Math.min(count, old)
    const end = Math.max(count, old)
    const ids = [...this.#items]
      .filter(([, { pageIndex }]) => pageIndex >= first && pageIndex < end)
      .map(([id]) => id)
    if (ids.length > 0) this.scheduleLocateFloatings(new Set(ids))
  }

  /**
   * Outside paginated mode the places are worked out on request, so the stored ones may be stale
   * and are renewed before they are read again. Copies and page indexes stay as they were. Setting
   * a key that the map already has doesn't make the loop visit it twice.
   */
  onPaginationModeChange(isPaginated: boolean): void {
    if (!isPaginated) return
    for (const [id, item] of this.#items) {
      this.setFloatingItem(id, { ...item, clientInfo: this.getLocationData(item.info).clientInfo })
    }
  }

  /** The texts of shapes got other overlays, which the copies have to show. */
  onLineDomUpdate(lines: readonly Element[]): void {
    const ids = new Set<string>()
    for (const line of lines) {
      // This finds the container's own child around the line, whose attribute holds the drawing's
      // id. Lines outside the container find nothing and are skipped.
      const id = line.closest('[orli_invisible] > *')?.getAttribute('orligraph')
      if (id) ids.add(id)
    }
    if (ids.size > 0) this.scheduleLocateFloatings(ids)
  }

  // What the document has

  forEachFloatingNode(callback: (drawing: Node, pos: number) => void): void {
    const { doc } = this.pm
    const container = doc.queryChild('Invisible')
    if (!container) return
    // Positions start just inside the container. With an offset of 10 and a first drawing of size
    // 4, the drawings are at 11 and 15.
    let pos = container.offset + 1
    for (const drawing of container.node.getContent()) {
      callback(drawing, pos)
      pos += drawing.nodeSize
    }
  }

  forEachFloatingInfo(callback: (info: DrawingGeometryInfo, id: string) => void): void {
    for (const [id, { info }] of this.#items) callback(info, id)
  }

  getFloatingItem(id: string): FloatingItem | undefined {
    return this.#items.get(id)
  }

  getFloatingDom(id: string): HTMLElement | null {
    return this.#items.get(id)?.dom ?? null
  }

  /**
   * The stored place counts in paginated mode only; otherwise it is worked out from the document's
   * place at each call. An unknown id gives null.
   */
  getFloatingClientGeometryInfo(id: string): DrawingGeometryInfo | null {
    const item = this.#items.get(id)
    if (!item) return null
    if (this.paginator.isPaginatedMode()) return item.clientInfo
    return this.getLocationData(item.info).clientInfo
  }

  // Placing drawings

  relocateAll(): void {
    this.scheduleLocateFloatings(true)
  }

  /** Places them with the next flush. A drawing without an id can't be found again, so it isn't shown. */
  scheduleLocateFloatings(drawings: Node | string | DrawingIds): void {
    const ids = toIds(drawings)
    if (ids) this.#scheduler.schedule('locateFloatings', ids)
  }

  /**
   * Goes through the document's drawings rather than the ids, so an id whose drawing has gone is
   * passed over.
   */
  handleChangedFloatingIds(ids: DrawingIds): void {
    this.forEachFloatingNode(drawing => {
      const id = drawing.getAttrValue<string>('id')
      if (!id || (ids !== true && !ids.has(id))) return
      const element = this.draw.getDrawnDom(drawing)
      const info = this.geometry.getGeometryInfo(id)
      if (element && info?.getAnchoryType() === 'absolute') {
        this.locateFloating(id, drawing, element as HTMLElement, info)
      }
    })
  }

  locateFloating(id: string, drawing: Node, element: HTMLElement, info: DrawingGeometryInfo): void {
    // An element that is still empty leaves the former copy and item as they are.
    if (!element.hasChildNodes()) return
    // The class and the cleared `display` have to be set before the element is copied below.
    element.classList.add(floatingClass)
    element.style.display = ''
    const { index, inner, clientInfo } = this.getLocationData(info)
    const container = this.getFloatingContainer(index)
    const dom = container ? this.cloneFloating(drawing, element, info) : undefined
    if (container && dom) {
      dom.style.left = `${info.getClientPaddingRect().l}px`
      dom.style.top = `${inner}px`
      this.insertFloating(container, dom, info)
    }
    // The former copy must go before the item is replaced, as the item holds the only reference to
    // it here. This also runs when the new page doesn't exist: the item then stays without a copy.
    this.#items.get(id)?.dom?.remove()
    this.setFloatingItem(id, { info, clientInfo, pageIndex: index, dom })
  }

  cloneFloating(drawing: Node, element: Element, info: DrawingGeometryInfo): HTMLElement {
    const clone = cloneDrawing(this.pm, element, info)
    this.draw.hookEvent(drawing, clone)
    return clone
  }

  /** The higher order lies on top; of equal ones the later drawing. */
  insertFloating(container: Element, drawing: Element, info: DrawingGeometryInfo): void {
    const order = info.getZOrder()
    drawing.setAttribute(orderAttr, String(order))
    const isAbove = (other: Element) => Number(other.getAttribute(orderAttr)) > order
    // Goes before the first copy with a higher order, or to the end if there is none. Among orders
    // 1, 2, 2 and 5, a new 2 lands right before the 5. A child without the attribute counts as 0,
    // since `Number(null)` is 0.
    container.insertBefore(drawing, [...container.children].find(isAbove) ?? null)
  }

  /** Whether a press there selects a drawing, for the input of editors. */
  onMouseSelect(target: Element | null): boolean {
    return Boolean(target?.closest('.orli-o-doc-graph-container'))
  }

  /** `false` when no drawing is selected any more. */
  scheduleUpdateActiveFloating(drawing: Node | false): void {
    this.#active?.schedule(drawing)
  }

  /**
   * Only the height differs between the document's place and the view's. If a top of 1200 converts
   * to 1260, the whole geometry moves down by 60.
   */
  getLocationData(info: DrawingGeometryInfo): FloatingLocation {
    const { t: top } = info.getClientPaddingRect()
    const position = this.paginator.findDrawingPlace(top)
    const clientTop = this.paginator.convertTopByIndex(position, false)
    return { ...position, clientInfo: info.translate(0, clientTop - top) }
  }

  getFloatingContainer(pageIndex: number): Element | null {
    const page = this.paginator.getPageDOM(pageIndex)
    const type = this.pm.schema.nodeType('page') as PageType
    return page ? type.getGraphContainerDOM(page) : null
  }

  /**
   * If the document has no container for drawings, no id is present and so all items go.
   */
  trimFloatingItems(): void {
    const present = new Set<string | null | undefined>()
    this.forEachFloatingNode(drawing => present.add(drawing.getAttrValue<string>('id')))
    for (const id of [...this.#items.keys()]) if (!present.has(id)) this.deleteFloatingItem(id)
  }

  /**
   * The item is stored before the event goes out, so listeners that ask for it get the new one.
   */
  setFloatingItem(id: string, item: FloatingItem): void {
    this.#items.set(id, item)
    this.pm.dispatchEvent('floatingChange', id, item.clientInfo)
  }

  /**
   * Listeners hear of it when both the copy and the item are gone.
   */
  deleteFloatingItem(id: string): void {
    this.#items.get(id)?.dom?.remove()
    this.#items.delete(id)
    this.pm.dispatchEvent('floatingChange', id, null)
  }
}

/**
 * `undefined` means that there is nothing to schedule, as for a drawing without an id.
 */
function toIds(drawings: Node | string | DrawingIds): DrawingIds | undefined {
  if (drawings === true || drawings instanceof Set) return drawings
  const id = typeof drawings === 'string' ? drawings : (drawings as Node).getAttrValue<string>('id')
  return id ? new Set([id]) : undefined
}

/** Adds to the pending set in place: thousands of ids may come one by one. */
function mergeIds(added: DrawingIds, pending?: Set<string> | true): Set<string> | true {
  // Once all drawings are wanted, single ids add nothing.
  if (added === true || pending === true) return true
  // A new set is started rather than `added` being kept, so that later additions don't change the
  // caller's set.
  const merged = pending ?? new Set<string>()
  for (const id of added) merged.add(id)
  return merged
}
