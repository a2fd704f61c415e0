/*
 * Draws the headers, footers and page numbers that stand beside a page's text, and reads them back
 * from DOM. The kind of page a node is for travels in its `type` attribute, written when it is
 * rendered and taken up again by `matchPageKind`. A header or footer also needs sizes from its
 * page state, which rendering turns into inline heights and padding. The methods that look up its
 * DOM parts go by child position, so they and the rendered structure have to change together.
 */
import { drawingSpecs } from '#office/drawing/drawing-specs.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import { TextblockType } from '#office/model/schema/block-types.ts'
import { InlineFieldTextType } from '#office/model/schema/inline-types.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import { NonEditableType } from '#office/model/schema/non-editable-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { ListContainer } from '../lists/list-container.ts'
import { type PageState, pageState } from '../node-state.ts'
import { ContentEditable } from './editable.ts'
import { IndependentScroller, type ScrollerInfo } from './independent-scroller.ts'
import { registerPageInfoUpdateMap } from './page-info.ts'

/**
 * A node created without a type counts as one for normal pages.
 */
const decoratorAttrs: AttrMap = { type: AttrSpec.create({ default: 'normal' }) }

/** What every page shows beside the text. The type says which pages: the first, even ones, or others. */
export class PageDecoratorType extends ContentEditable(NonEditableType) {
  get isDecorator(): boolean {
    return true
  }

  /**
   * Subclasses override this. For headers and footers the name is also the tag that is rendered
   * and matched, and part of the CSS classes.
   */
  get decoratorType(): string {
    return ''
  }

  override get attrs(): AttrMap {
    return decoratorAttrs
  }

  /**
   * The map passed in isn't used: `registerPageInfoUpdateMap` asks the type for its state map
   * itself, and registers nothing if there is none.
   */
  override registerSelfLocalAttrsUpdateMap(_map: StateMap): void {
    registerPageInfoUpdateMap(this)
  }
}

/** px above and below the text */
const padding = 11

/**
 * What headers and footers have in common; a subclass adds only its name and the page margin it
 * stands in. The same `padding` goes into the reported heights, the drawn padding and the height
 * limits, which keeps the three in step.
 */
export class HeaderFooterType extends ListContainer(IndependentScroller(PageDecoratorType)) {
  get isHeaderFooter(): boolean {
    return true
  }

  override get needHeightCalculating(): boolean {
    return true
  }

  override getTopPaddingHeight(): number {
    return padding
  }

  override getBottomPaddingHeight(): number {
    return padding
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    this.registerListContainer(map)
  }

  getEditorDOM(dom: Element): Element | null {
    return dom.firstElementChild
  }

  /**
   * The padding element, two levels below `dom`. The content itself is one level further down, in
   * the div that has the width of the page's text.
   */
  getEditableAreaDOM(dom: Element): Element | null {
    return this.getEditorDOM(dom)?.firstElementChild ?? null
  }

  /**
   * Relies on the indicator wrapper being rendered right after the padding element, as the
   * editor's second child.
   */
  override getIndicatorWrapperDOM(dom: Element): Element | null {
    return this.getEditorDOM(dom)?.children[1] ?? null
  }

  /**
   * The outermost element scrolls, as it is the one whose height is limited by `max-height`.
   */
  override getScrollerInfo(dom: Element): ScrollerInfo {
    return { dom }
  }

  /** px of the page's margin that the decorator stands in */
  getMarginHeight(_state: Readonly<Partial<PageState>>): number {
    return 0
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { [this.decoratorType]: matchPageKind }
  }

  /**
   * Sizes that the state doesn't have yet count as 0.
   */
  override toRenderDOM(node: Node, _options: RenderOptions): RenderSpec {
    const state = pageState(node)
    const margins = state.page_padding
    const width = `${state.page_content_size?.width ?? 0}px`
    const className = `orli-o-doc-pm-${this.decoratorType}`
    // In the CSS order of top, right, bottom, left: side margins of 96 px give "11px 96px 11px
    // 96px".
    const sides = [padding, margins?.right ?? 0, padding, margins?.left ?? 0]
    // Both height limits leave out the padding above and below, 22 px together. A header in a top
    // margin of 96 px thus gets a `min-height` of 74px.
    return [
      this.decoratorType,
      {
        class: className,
        type: node.attrs.type,
        inline_style: {
          'max-height': `${(state.page_decorate_height ?? 0) - 2 * padding}px`,
          'min-height': `${this.getMarginHeight(state) - 2 * padding}px`,
        },
      },
      [
        'div',
        { class: `${className}-editor`, inline_style: { width } },
        [
          'div',
          {
            class: `${className}-padding`,
            inline_style: { padding: sides.map(side => `${side}px`).join(' ') },
          },
          ['div', { inline_style: { width } }, contentHole],
        ],
        drawingSpecs.createIndicatorWrapper(4, 4),
      ],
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

  /**
   * A header fills at least the top margin, a footer the bottom one.
   */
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

  override getMarginHeight({ page_padding }: Readonly<Partial<PageState>>): number {
    return page_padding?.bottom ?? 0
  }
}

export class PageNumberType extends PageDecoratorType {
  get isPageNumber(): boolean {
    return true
  }

  override get decoratorType(): string {
    return 'page_num'
  }

  getEditableAreaDOM(dom: Element): Element {
    return dom
  }

  /**
   * Matched by attribute, since a page number is a plain div and its `decoratorType` isn't a tag
   * name.
   */
  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { 'div[orlinum]': matchPageKind }
  }

  override toRenderDOM(node: Node): RenderSpec {
    return ['div', { orlinum: 'true', type: node.attrs.type }, contentHole]
  }
}

export class PageNumberBlockType extends TextblockType {
  get isPageNumberBlock(): boolean {
    return true
  }

  override get textDraggable(): boolean {
    return false
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { 'div[orlinumblock]': null }
  }

  override renderBlockStructure(): RenderSpec {
    return ['div', { orlinumblock: 'true' }, contentHole]
  }
}

/** Where the number goes. Each page gets a copy and writes its own into it. */
export class PageNumberTextType extends InlineFieldTextType {
  get isPageNumberText(): boolean {
    return true
  }

  override get copyable(): boolean {
    return false
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { 'span[orlinumtext]': null }
  }

  /**
   * Has no content hole, so the span is rendered empty.
   */
  override toRenderDOM(): RenderSpec {
    return ['span', { orlinumtext: 'true' }]
  }
}

/**
 * Declared below the classes that use it. That works because their getters read it only when
 * called, which mustn't happen before the module has run to its end.
 */
const matchPageKind: NodeMatcher = dom => ({ type: dom.getAttribute('type') })
