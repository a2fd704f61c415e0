import type { Node } from '../nodes/node.ts'
import type { RenderAttrs, RenderSpec } from '../rendering/render-spec.ts'
import { STATE_REDRAW } from '../state/ranks.ts'
import { addInlineStyle } from './add-inline-style.ts'
import { EditableType } from './editable-type.ts'
import type { NodeMatcher } from './node-type.ts'
import type { RenderOptions } from './render-options.ts'

export class BlockType extends EditableType {
  override get isBlock(): boolean {
    return true
  }

  /** The block's own element, inside the wrapper that places it. */
  getBlockContentDOM(dom: Element): Element | null {
    return dom.firstElementChild
  }

  renderBlockStructure(_node: Node, _options: RenderOptions): RenderSpec | null {
    throw new Error('Override me!')
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec | null {
    return this.renderBlockStructure(node, options)
  }

  override toCopyDOM(node: Node, options: RenderOptions): RenderSpec | null {
    return this.renderBlockStructure(node, options)
  }

  override toDOM(node: Node, options: RenderOptions): RenderSpec | null {
    const block = super.toDOM(node, options)
    if (options.target === 'clipboard') return block
    return ['div', { class: `${this.classPrefix}block` }, block]
  }
}

/** Blocks that hold blocks. */
export class ContainerBlockType extends BlockType {
  get isContainerBlock(): boolean {
    return true
  }
}

/** Blocks that hold text and other inline content. */
export class TextblockType extends BlockType {
  override get isTextblock(): boolean {
    return true
  }
}

const paragraphTags = ['p', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6']

/** Browsers have spacing of their own for paragraphs and headings. */
const noSpacing = Object.fromEntries(
  ['padding', 'margin'].flatMap(space =>
    ['left', 'top', 'right', 'bottom'].map(side => [`${space}-${side}`, '0px']),
  ),
)

export class ParagraphType extends TextblockType {
  get isParagraph(): boolean {
    return true
  }

  override get selectable(): boolean {
    return true
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> | undefined {
    const parse: NodeMatcher = (dom, context) => this.parseDOM(dom, context)
    return Object.fromEntries(paragraphTags.map(tag => [tag, parse]))
  }

  override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    return addInlineStyle(super.renderAttrsDom(attrs, node, options), noSpacing)
  }

  /** Lines are broken while a paragraph is drawn, so every update of one has it drawn again. */
  override setStateTextRectInfo(node: Node): number {
    super.setStateTextRectInfo(node)
    return STATE_REDRAW
  }
}
