import { firstElementDescendant } from '#office/model/dom/tree.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { HeaderFooterType } from '#office/schema/containers/header-footer.ts'
import type { PageType } from '#office/schema/containers/page.ts'
import { DECORATOR_TYPES, findPageDecorator } from '#office/schema/containers/page-decorate.ts'
import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import type { DecoratorInfo } from '../pagination/decorator-table.ts'
import { cleanClone } from './clean-clone.ts'
import { cloneDecorator } from './clone-decorator.ts'
import { fillPageFields, showsPageCount } from './page-fields.ts'
import { PageNumbering } from './page-numbering.ts'
import { PageReferences } from './page-references.ts'

declare module '#office/view/core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly page_decorator: PageDecoratorPlugin
  }
}

declare module '#office/view/core/pm-element/element-data.ts' {
  interface ElementData {
    /** of a header, a footer or a page number, and of what its copy shows */
    version: number
    /** of a copy: where its page number stands */
    view_pos: string | null
    /** of a copy: the number of its page, and how many there were */
    page_number: number
    page_count: number | undefined
  }
}

/** A node is drawn with a new version whenever it changes; its copies keep that of what they show. */
let nextVersion = 1

export interface PageDecoratorOptions {
  /** The document has the first pages only, until the state is set anew. */
  readonly isTop?: boolean
}

/** Shows the document's headers, footers and page number on every page, by copies. */
export class PageDecoratorPlugin extends EditorPlugin<PageDecoratorOptions> {
  static override readonly pluginGroupName = 'page_decorator'
  static override readonly pluginDependency: readonly PluginName[] = [
    'draw',
    'paginator',
    'image_loader',
  ]

  readonly draw = this.pm.getPlugin('draw')!
  readonly paginator = this.pm.getPlugin('paginator')!
  readonly #numbering = new PageNumbering(this.paginator)
  #isTop = this.options.isTop ?? false
  /** for page numbers in the text, which are counted as those in headers */
  readonly references = new PageReferences(this.pm, this.paginator, page =>
    this.#numbering.numbersOf(page),
  )

  override bindEvents(): void {
    this.bindEvent(this.draw, 'change', this.advanceDecoratorVersion, this, {
      checker: 'Decorator',
    })
    this.bindEvent(this.pm, 'setState', () => {
      this.#isTop = false
    })
  }

  /** Makes all copies of the decorator outdated. Gives whether it has been drawn at all. */
  advanceDecoratorVersion(decorator: Node): boolean {
    const element = this.draw.getPmElement(decorator)
    element?.setData('version', nextVersion++)
    return element !== undefined
  }

  /**
   * For headers and footers that say how many pages there are: to be called when all are there. Gives whether the number has
   * changed.
   */
  updatePageCount(): boolean {
    return this.#numbering.updatePageCount(this.#isTop ? undefined : this.paginator.getPageCount())
  }

  // Pages

  syncAll(): void {
    this.syncPages(0, this.paginator.getPageCount() - 1)
  }

  /** Syncs the pages in view: all of them, as this class doesn't know which are. */
  syncView(): void {
    this.syncAll()
  }

  syncPages(first: number, last: number): void {
    if (!this.paginator.isPaginatedMode()) return
    const end = Math.min(last, this.paginator.getPageCount() - 1)
    for (let index = Math.max(first, 0); index <= end; index++) this.syncPage(index)
  }

  /** Without copies, the page only keeps the room for them, so that its text stands in the right place. */
  syncPage(index: number, showsCopies = true): void {
    const page = this.paginator.getPageDOM(index)
    const decorate = this.pm.doc.queryChildNode('PageDecorate')
    if (!page || !decorate) return
    const type = this.pm.schema.nodeType('page') as PageType
    const control = this.paginator.getPageControl()
    for (const kind of DECORATOR_TYPES) {
      const slot = type.getDecoratorDOM(page, kind) as HTMLElement | null
      if (!slot) continue
      const info = control.getPageDecoratorInfo(index, kind)
      if (info.view_height !== undefined) slot.style.minHeight = `${info.view_height}px`
      if (!showsCopies) continue
      const source = info.view_type
        ? findPageDecorator(decorate, kind, info.view_type).node
        : undefined
      this.#syncSlot(slot, info, source, index)
    }
  }

  /** `source` is the header, footer or page number that the page shows, if any. */
  #syncSlot(
    slot: HTMLElement,
    { view_pos }: DecoratorInfo,
    source: Node | undefined,
    index: number,
  ): void {
    slot.style.height = source?.attrs.staysInMargin ? slot.style.minHeight : ''
    const version = source && this.draw.getPmElement(source)?.getData('version')
    const shown = new PmElement(slot)
    const { pageCount } = this.#numbering
    const isNew = shown.syncData('version', version)
    const isMoved = shown.syncData('view_pos', view_pos)
    const isRecounted = showsPageCount(slot) && shown.getData('page_count') !== pageCount
    const page = this.#numbering.numberOf(index)
    const isRenumbered = shown.syncData('page_number', page)
    if (!isNew && !isMoved && !isRecounted && !isRenumbered) return

    const clone = source && this.cloneDecoratorDom(source)
    if (clone && view_pos) {
      this.#placePageNumber(slot, view_pos, index)
      const text = firstElementDescendant(clone) ?? clone
      text.append(String(page))
    } else if (clone) fillPageFields(clone, this.#numbering.numbersOf(index))
    slot.replaceChildren(...(clone ? [clone] : []))
    shown.setData('page_count', pageCount)
  }

  /**
   * Into the margin beside the text, as far from the page's edge as headers and footers start. The position is two letters,
   * such as "tr" for the top right.
   */
  #placePageNumber({ style }: HTMLElement, [vertical, side]: string, index: number): void {
    const isTop = vertical === 't'
    const neighbour = this.pm.schema.nodeType(isTop ? 'header' : 'footer') as HeaderFooterType
    style.top = isTop ? `${neighbour.getTopPaddingHeight()}px` : ''
    style.bottom = isTop ? '' : `${neighbour.getBottomPaddingHeight()}px`

    const { left, right } = this.paginator.getPagePadding(index)
    const { width } = this.paginator.getPageContentSize(index)
    style.left = side === 'l' ? '' : `${left + width}px`
    style.right = side === 'l' ? `${right + width}px` : ''
  }

  cloneDecoratorDom(decorator: Node): HTMLElement | undefined {
    const element = this.draw.getDrawnDom(decorator)
    if (!element) return undefined
    this.pm.getPlugin('line_breaker')?.drawScriptGaps(element)
    const clone = cloneDecorator(decorator, element)
    if (clone) cleanClone(this.pm, clone)
    return clone
  }
}
