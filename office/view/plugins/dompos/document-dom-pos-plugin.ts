/*
 * Works out how far a node's box lies from each side of what contains it, and measures offsets
 * inside containers. Insets are chosen by node type: text boxes, shapes, tables and the edit area
 * have their own sources, and other types go to the base class. An undefined inset means that the
 * plugin, geometry or element needed for it wasn't there. Before an offset is measured, the
 * container may be swapped and is made visible.
 */
import type { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import type { PageSides, PageSize } from '#office/schema/node-state.ts'
import type { BasicTableType } from '#office/schema/tables/table.ts'
import { isPageElement } from '../../core/pm-element/element-kinds.ts'
import { PmElement } from '../../core/pm-element/pm-element.ts'
import type { Inset } from '../inset.ts'
import type { DocumentTablePlugin } from '../table.ts'
import { DomPosPlugin } from './dom-pos-plugin.ts'
import type { OffsetOptions } from './node-offsets.ts'

/** What insets ask of the pages. A negative index counts from the end. */
interface Pages {
  getPagePadding(index: number): PageSides
  getPageContentSize(index: number): PageSize
  /** The room that a floating drawing takes on its page, in px from the top of the page's content. */
  getBlocker(id: string):
    | {
        readonly page_index: number
        readonly inner_top: number
        readonly inner_bottom: number
      }
    | undefined
}

export class DocumentDomPosPlugin extends DomPosPlugin {
  get #pages(): Pages | undefined {
    return this.pm.getPlugin('paginator')
  }

  override computeNodeInset(element: Element, type: NodeType): Inset | undefined {
    if (type.is('TextBox')) return this.computeNodeInsetTextBox(element)
    if (type.is('Shape')) return this.computeNodeInsetShape(element, type)
    if (type.is('Table')) return this.computeNodeInsetTable(element, type)
    if (type.is('EditArea')) return this.computeNodeInsetEditArea()
    return super.computeNodeInset(element, type)
  }

  computeNodeInsetTextBox(element: Element): Inset | undefined {
    return this.pm.getPlugin('text_box')?.getTextBoxInset(element)
  }

  /** The shape's box in what it was placed in: the page's content, or its line. */
  computeNodeInsetShape(element: Element, type: NodeType): Inset | undefined {
    // The same id finds both the geometry and, for a drawing placed on a page, its blocker in the
    // paginator.
    const id = type.queryDom(element, '.orli-o-doc-pm-shape')?.getAttribute('orligraph')
    const info = id ? this.pm.getPlugin('geometry')?.getGeometryInfo(id) : undefined
    if (!id || !info) return undefined
    return info.getAnchoryType() === 'absolute'
      ? this.#insetOnPage(id, info)
      : this.#insetInLine(element, info)
  }

  #insetOnPage(id: string, info: DrawingGeometryInfo): Inset | undefined {
    const pages = this.#pages
    const blocker = pages?.getBlocker(id)
    if (!pages || !blocker) return undefined
    const view = info.getClientViewRect()
    const padding = info.getViewPadding()
    // The left page padding is taken off because the view rectangle counts from the page, while
    // insets count from its content. `y` needs no such step, as the blocker is already measured
    // from the content's top.
    const x = (view.l + view.r) / 2 - pages.getPagePadding(blocker.page_index).left
    // The middle of the blocker once the view padding is removed: from 100 to 220 with padding 10
    // and 30, that is (110 + 190) / 2 = 150.
    const y = (blocker.inner_top + padding.t + blocker.inner_bottom - padding.b) / 2
    const { width, height } = pages.getPageContentSize(blocker.page_index)
    const halfWidth = info.getRectWidth() / 2
    const halfHeight = info.getRectHeight() / 2
    // The sides and the shape add up to the content's size. With a content width of 600, `x` 200
    // and a shape 100 wide, `l` is 150 and `r` is 350.
    return {
      l: x - halfWidth,
      t: y - halfHeight,
      r: width - x - halfWidth,
      b: height - y - halfHeight,
    }
  }

  #insetInLine(element: Element, info: DrawingGeometryInfo): Inset | undefined {
    const line = new PmElement(element).parentNode()
    const frame = element.querySelector('.orli-o-doc-pm-drawing-text')
    if (!line || !frame) return undefined
    const residingPmEditor = this.pm.doc.queryChildResolvedPos('EditArea')
    // Both centres are taken relative to the same editor, since only their difference is used.
    const lineCenter = this.coordsAtDOMCenter(line, { residingPmEditor })
    const center = this.coordsAtDOMCenter(frame, { residingPmEditor })
    const pmLine = new PmElement(line)
    const [start = 0, end = 0] = pmLine.getData('line_content_range') ?? []
    const x = center.x - lineCenter.x
    const y = center.y - lineCenter.y
    // The inset on each side if the shape stood in the middle of the line; `x` then shifts it. For
    // a range of 0 to 500, a shape 100 wide and `x` at -50, this is 200, so `l` is 150 and `r` is
    // 250.
    const freeWidth = (end - start - info.getRectWidth()) / 2
    const freeHeight = (pmLine.getHeight() - info.getRectHeight()) / 2
    return { l: freeWidth + x, t: freeHeight + y, r: freeWidth - x, b: freeHeight - y }
  }

  computeNodeInsetTable(element: Element, type: NodeType): Inset | undefined {
    const table = (type as BasicTableType).getTableDOM(element) as HTMLElement | null
    const plugin = this.pm.getPlugin('table') as DocumentTablePlugin | undefined
    // Tables are inset only sideways, so top and bottom stay 0.
    const indent = table && plugin?.getTableIndent(table)
    return indent ? { l: indent.left, t: 0, r: indent.right, b: 0 } : undefined
  }

  computeNodeInsetEditArea(): Inset | undefined {
    const pages = this.#pages
    if (!pages) return undefined
    // The edit area runs over all pages: its left and top come from the first page, its right and
    // bottom from the last.
    const { left, top } = pages.getPagePadding(0)
    const { right, bottom } = pages.getPagePadding(-1)
    return { l: left, t: top, r: right, b: bottom }
  }

  override doComputeOffsetInside(
    element: Element,
    container: Element,
    vertical: boolean,
    options?: OffsetOptions,
  ): number {
    // The swap comes first, so that the container made visible is the one measured. Elements that
    // aren't displayed have no layout to measure.
    const outer = this.maybeChangeContainerDom(element, container)
    this.ensureDomVisible(outer)
    return super.doComputeOffsetInside(element, outer, vertical, options)
  }

  /** Floating drawings aren't drawn on the pages that show them. */
  maybeChangeContainerDom(element: Element, container: Element): Element {
    // Only a page is ever swapped, and only for an element that lies within the DOM of the
    // 'Invisible' node. Everything else keeps the container it was given.
    if (!isPageElement(container)) return container
    const drawings = this.pm.doc.queryChildNode('Invisible')?.dom
    return drawings?.contains(element) ? drawings : container
  }

  ensureDomVisible(element: Element): void {
    this.pm.ensureDOMVisible(element, true)
  }
}
