/*
 * Defines the three nested parts of a page number: the decorator that says which pages it is for,
 * a text block in it, and the inline field that stands for the number itself. Each is rendered
 * with a marker attribute of its own, and the selector in `matchDOMTag` looks for the same
 * attribute, so the two must be changed together.
 */
import type { Node } from '#office/model/nodes/node.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import { TextblockType } from '#office/model/schema/block-types.ts'
import { InlineFieldTextType } from '#office/model/schema/inline-types.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import { PageDecoratorType } from './page-decorator.ts'

export class PageNumberType extends PageDecoratorType {
  get isPageNumber(): boolean {
    return true
  }

  override get decoratorType(): string {
    return 'page_num'
  }

  /**
   * The content hole is directly in the outer div, so no inner element has to be looked up.
   */
  getEditableAreaDOM(dom: Element): Element {
    return dom
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { 'div[orlinum]': dom => ({ type: dom.getAttribute('type') }) }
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
   * Without a content hole: the node renders no digits of its own.
   */
  override toRenderDOM(): RenderSpec {
    return ['span', { orlinumtext: 'true' }]
  }
}
