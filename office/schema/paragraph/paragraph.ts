/*
 * Builds the basic paragraph by stacking the groups of attributes on ParagraphType and setting the
 * order in which their values are updated. Padding heights come from the merged CSS values, so
 * they include what a style hands down. Drawing has two paths: the editor gets a div with a span
 * around the content, while other programs get a plain tag, which stands inside a list item when
 * the paragraph is in a list.
 */
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import {
  contentHole,
  type RenderAttrs,
  type RenderSpec,
} from '#office/model/rendering/render-spec.ts'
import { ParagraphType } from '#office/model/schema/block-types.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { isListParagraph } from '../lists/list-paragraph.ts'
import { CssBlock } from './css-block.ts'
import { directionAttrs } from './direction.ts'
import { IndentBlock } from './indents.ts'
import { ListBlock } from './list-block.ts'
import { TabBlock } from './tab-stops.ts'
import { MarksBlock } from './text-marks.ts'

/**
 * The innermost mixin is applied first. ListBlock has to be outside IndentBlock and MarksBlock, as
 * it throws when its base lacks either.
 */
const ParagraphGroups = ListBlock(IndentBlock(CssBlock(MarksBlock(TabBlock(ParagraphType)))))

/** The paragraph of documents and presentations, from which each derives its own. */
export class BasicParagraph extends ParagraphGroups {
  static override getSelfPropertyName(): string {
    return 'BasicParagraph'
  }

  override get attrs(): AttrMap {
    return { ...super.attrs, ...directionAttrs }
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    // reorder comes after these calls because it places a step among those that they have put into
    // the map.
    this.registerMarksBlock(map)
    this.registerCssBlock(map)
    this.registerIndentBlock(map)
    this.registerTabBlock(map)
    this.registerListBlock(map)
    // The lines' places depend on the indents and the list.
    map.reorder(map.SELF_START, this.name, 'set_text_rect_info')
  }

  override getTopPaddingHeight(node: Node): number {
    return this.getCssAttrs(node).paddingTop
  }

  override getBottomPaddingHeight(node: Node): number {
    return this.getCssAttrs(node).paddingBottom
  }

  /** The tag that other programs get. */
  renderTag(_node: Node): string {
    return 'p'
  }

  override renderBlockStructure(node: Node, options: RenderOptions): RenderSpec {
    return ['div', this.renderAttrs(null, node, options), ['span', contentHole]]
  }

  override toCopyDOM(node: Node, options: RenderOptions): RenderSpec {
    const dir = node.getAttrValue<string>('direction')
    // dir is written only when the paragraph has a direction, so others leave the choice to the
    // program that gets them.
    const attrs: RenderAttrs = { ...this.renderAttrs(null, node, options), ...(dir && { dir }) }
    const tag = this.renderTag(node)
    if (!isListParagraph(node)) return [tag, attrs, contentHole]
    const item = this.getPseudoListItemType().renderAttrs(null, node, options)
    // A paragraph with a margin-left of 20px gives it to the li and has 0px itself. Space above
    // and below stays on the inner tag and is 0px on the li, so it does not count twice.
    const { outer, inner } = splitSpacing(attrs.inline_style as Style)
    return [
      'li',
      { ...item, inline_style: outer },
      [tag, { ...attrs, inline_style: inner }, contentHole],
    ]
  }
}

type Style = Readonly<Record<string, string>>

const sideSpacing = ['padding-left', 'padding-right', 'margin-left', 'margin-right']
const noSpacingAround = Object.fromEntries(
  ['padding-top', 'padding-bottom', 'margin-top', 'margin-bottom'].map(name => [name, '0px']),
)

/** A list item's indents belong to the item, or its marker would stay behind. */
function splitSpacing(style: Style): { readonly outer: Style; readonly inner: Style } {
  // Each side is named even when the style lacks it, since a missing one would let the other
  // program's default for list items show.
  const sides = sideSpacing.map(name => [name, style[name] ?? '0px'])
  return {
    outer: { ...noSpacingAround, ...Object.fromEntries(sides) },
    inner: { ...style, ...Object.fromEntries(sideSpacing.map(name => [name, '0px'])) },
  }
}
