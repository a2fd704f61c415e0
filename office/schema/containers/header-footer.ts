import { headerPadding } from '#common/text/engine-measures.ts'
import { drawingSpecs } from '#office/drawing/drawing-specs.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { DrawnParts } from '#office/model/rendering/drawn-parts.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { ListContainer } from '../lists/list-container.ts'
import { type PageState, pageState } from '../node-state.ts'
import { IndependentScroller, type ScrollerInfo } from './independent-scroller.ts'
import { PageDecoratorType } from './page-decorator.ts'

export const headerFooterAttrs = {
  /** px between it and the text of the page, where it is higher than the margin */
  text_distance: AttrSpec.create({ default: headerPadding, normalizer: 'nonNegativeNumber' }),
  /** px between it and the edge of the paper */
  edge_distance: AttrSpec.create({ default: headerPadding, normalizer: 'nonNegativeNumber' }),
  /** The text begins at its margin, even where that has no room for all of this: then it stands beside the text. */
  staysInMargin: AttrSpec.createOptional({ normalizer: 'boolean' }),
} satisfies AttrMap

/**
 * px from the editor's corner to that of the layer for the cursor and other marks, as apps know it. It moves none of the marks,
 * which are placed by where the layer is.
 */
const layerOffset = 4

const editorParts = new DrawnParts('editableArea', 'indicators')

export class HeaderFooterType extends ListContainer(IndependentScroller(PageDecoratorType)) {
  get isHeaderFooter(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return { ...super.attrs, ...headerFooterAttrs }
  }

  override get needHeightCalculating(): boolean {
    return true
  }

  // Without a node, these two give what a new header or footer has.
  override getTopPaddingHeight(node?: Node): number {
    return node ? Number(node.attrs.edge_distance) : headerPadding
  }

  override getBottomPaddingHeight(node?: Node): number {
    return node ? Number(node.attrs.edge_distance) : headerPadding
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    this.registerListContainer(map)
  }

  getEditorDOM(dom: Element): Element | null {
    return dom.firstElementChild
  }

  getEditableAreaDOM(dom: Element): Element | null {
    return editorParts.find(this.getEditorDOM(dom), 'editableArea')
  }

  override getIndicatorWrapperDOM(dom: Element): Element | null {
    return editorParts.find(this.getEditorDOM(dom), 'indicators')
  }

  override getScrollerInfo(dom: Element): ScrollerInfo {
    return { dom }
  }

  /** px of the page's margin that the decorator stands in */
  getMarginHeight(_state: Readonly<Partial<PageState>>): number {
    return 0
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    const matcher: NodeMatcher = (dom, context) => {
      const attrs = { type: dom.getAttribute('type') }
      return context.parser ? this.parseAttrsFromParser(attrs, context.parser, context) : attrs
    }
    return { [this.decoratorType]: matcher }
  }

  override toRenderDOM(node: Node): RenderSpec {
    const state = pageState(node)
    const margins = state.page_padding
    const width = `${state.page_content_size?.width ?? 0}px`
    const className = `orli-o-doc-pm-${this.decoratorType}`
    const above = this.getTopPaddingHeight(node)
    const below = this.getBottomPaddingHeight(node)
    const sides = [above, margins?.right ?? 0, below, margins?.left ?? 0]
    const padding = {
      class: `${className}-padding`,
      inline_style: { padding: sides.map(side => `${side}px`).join(' ') },
    }
    const parts = editorParts.draw({
      editableArea: ['div', padding, ['div', { inline_style: { width } }, contentHole]],
      indicators: drawingSpecs.createIndicatorWrapper(layerOffset, layerOffset),
    })
    return [
      this.decoratorType,
      {
        class: className,
        type: node.attrs.type,
        inline_style: {
          'max-height': `${(state.page_decorate_height ?? 0) - above - below}px`,
          'min-height': `${this.getMarginHeight(state) - above - below}px`,
        },
      },
      ['div', { class: `${className}-editor`, inline_style: { width } }, ...parts],
    ]
  }
}

export class HeaderType extends HeaderFooterType {
  get isHeader(): boolean {
    return true
  }

  override get decoratorType(): string {
    return 'header'
  }

  override getBottomPaddingHeight(node?: Node): number {
    return node ? Number(node.attrs.text_distance) : headerPadding
  }

  override getMarginHeight({ page_padding }: Readonly<Partial<PageState>>): number {
    return page_padding?.top ?? 0
  }
}

export class FooterType extends HeaderFooterType {
  get isFooter(): boolean {
    return true
  }

  override get decoratorType(): string {
    return 'footer'
  }

  override getTopPaddingHeight(node?: Node): number {
    return node ? Number(node.attrs.text_distance) : headerPadding
  }

  override getMarginHeight({ page_padding }: Readonly<Partial<PageState>>): number {
    return page_padding?.bottom ?? 0
  }
}
