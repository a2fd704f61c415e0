/*
 * Gives a textblock class its indents and turns them into the rectangles that its lines fill. A
 * registered merge keeps own and inherited indents together in the node's state as `indent_attrs`,
 * which the rectangles, JSON conversion and clipboard rendering read. The rectangle of the lines
 * in general has to be there before that of the first line, which is derived from it. In the other
 * direction, parsing sums margins and paddings and adds a `text_indent` mark to the first line.
 */
import { markerIndent } from '#common/text/engine-measures.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import type { JsonConversionOptions } from '#office/model/marks/json-conversion.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderAttrs } from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/add-inline-style.ts'
import { keepTextRect, type TextRectInfo } from '#office/model/schema/editable-type.ts'
import type { ParseContext, RunningParse } from '#office/model/schema/parse-context.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { AttrGroup } from '../attr-group.ts'
import { wantsEffectiveValues } from '../effective-values.ts'
import { type IndentAttrs, paragraphState } from '../node-state.ts'
import { addLengths } from './element-lengths.ts'
import { mergeGroup, mergeWhenStale, overrideAttrs, trimGroup } from './merged-attrs.ts'
import { hasFlag, type TextblockClass } from './textblock-class.ts'

/**
 * Unlike the paddings of `CssBlock`, an indent may be negative, which lets lines begin or end
 * outside the surrounding rectangle.
 */
const indent = AttrSpec.createOptional({ empty_value: 0, normalizer: 'number', clearable: true })

/** px, as `IndentAttrs` has them */
export const indentAttrs = {
  indentFirst: indent,
  indentLeft: indent,
  indentRight: indent,
} satisfies AttrMap

/** px that each level of a list adds. */
export const baseIndent = markerIndent

/** Where the lines begin and end. The first line's indent doesn't count from that of the others. */
export function IndentBlock<B extends TextblockClass>(Base: B) {
  if (!hasFlag(Base, 'isTextblock'))
    throw new Error('Unable to mixin IndentBlock to non-Textblock.')

  const Group = AttrGroup(Base, indentAttrs, {
    specs: 'indentAttrs',
    names: 'indentAttrsList',
    empty: 'defaultIndentAttrs',
  })
  return class IndentBlockType extends Group {
    declare readonly defaultIndentAttrs: AttrValues & IndentAttrs

    get isIndentBlock(): boolean {
      return true
    }

    get baseIndent(): number {
      return baseIndent
    }

    /**
     * Before the first merge this gives the type's defaults, even where a style would bring other
     * indents.
     */
    getIndentAttrs(node: Node): IndentAttrs {
      return paragraphState(node).indent_attrs ?? this.defaultIndentAttrs
    }

    getInheritedIndentAttrs(node: Node): IndentAttrs {
      return paragraphState(node).inherited_indent_attrs ?? this.defaultIndentAttrs
    }

    /**
     * No indent rules out another, so the own attributes go in unchanged, unlike in
     * `mergeCssAttrs`.
     */
    mergeIndentAttrs(node: Node): number {
      const inherited = this.getInheritedIndentAttrs(node)
      return mergeGroup(node, 'indent_attrs', this.indentAttrsList, inherited)
    }

    registerIndentBlock(map: StateMap): void {
      const merge = mergeWhenStale(node => this.mergeIndentAttrs(node))
      map.register(map.SELF_START, this.name, 'merge_indent_attrs', null, merge)
    }

    /**
     * In a rectangle at 0 with a width of 600, a left indent of 40 and a right one of 20 leave 540
     * from 40 on. The first line's indent plays no part here.
     */
    override getTextRectInfo(node: Node): TextRectInfo {
      const rect = super.getTextRectInfo(node)
      const { indentLeft, indentRight } = this.getIndentAttrs(node)
      if (indentLeft === 0 && indentRight === 0) return rect
      return { left: rect.left + indentLeft, width: rect.width - indentLeft - indentRight }
    }

    /** Asked after the rectangle of the other lines is known. */
    getFirstTextRectInfo(node: Node): TextRectInfo {
      // The rectangle already contains `indentLeft`, so only the difference is applied. With 40
      // for the others and 60 for the first line, a rectangle at 40 that is 540 wide becomes one
      // at 60 that is 520 wide; both end at 580.
      const rect = paragraphState(node).text_rect_info ?? this.getTextRectInfo(node)
      const { indentFirst, indentLeft } = this.getIndentAttrs(node)
      return moveStart(rect, indentFirst - indentLeft)
    }

    override setStateTextRectInfo(node: Node): number {
      // The base has to go first: `getFirstTextRectInfo` starts from the `text_rect_info` in the
      // state and would otherwise work with an old one.
      const rank = super.setStateTextRectInfo(node)
      const before = paragraphState(node).first_text_rect_info
      node.setState('first_text_rect_info', keepTextRect(before, this.getFirstTextRectInfo(node)))
      return rank
    }

    /**
     * Compares with the inherited indents, not the merged ones, which already contain the
     * paragraph's own values.
     */
    override trimNode(node: Node, options?: object): Node | null | undefined {
      const trimmed = super.trimNode(node, options) ?? node
      return trimGroup(trimmed, this.indentAttrsList, this.getInheritedIndentAttrs(node))
    }

    override computeJsonConversionAttrs(node: Node, options: JsonConversionOptions): AttrValues {
      const attrs = super.computeJsonConversionAttrs(node, options)
      if (!wantsEffectiveValues(options)) return attrs
      return overrideAttrs(attrs, this.indentAttrsList, this.getIndentAttrs(node))
    }

    /** On a page of ours the layout places the lines; other programs need the CSS. */
    override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
      const rendered = super.renderAttrsDom(attrs, node, options)
      if (options.target !== 'clipboard') return rendered
      const { indentFirst, indentLeft, indentRight } = this.getIndentAttrs(node)
      // CSS counts `text-indent` from where the other lines begin. With 20 for the first line and
      // 50 for the others, the shift is −30: a margin of 20 and a padding of 30 put the lines at
      // 50, and the first one goes back to 20. With 60 and 40, the margin is 40, the padding 0 and
      // the shift 20.
      const shift = indentFirst - indentLeft
      return addInlineStyle(rendered, {
        'margin-left': `${Math.min(indentFirst, indentLeft)}px`,
        'padding-left': `${Math.max(-shift, 0)}px`,
        'text-indent': `${shift}px`,
        'margin-right': `${Math.max(indentRight - roomBesideColumn(node), 0)}px`,
      })
    }

    override parseAttrsFromDom(attrs: AttrValues, dom: Element, context: ParseContext): AttrValues {
      return addElementIndents(super.parseAttrsFromDom(attrs, dom, context), dom)
    }

    override parseAttrsFromParser(
      attrs: AttrValues,
      parser: RunningParse,
      context: ParseContext,
    ): AttrValues {
      const parsed = super.parseAttrsFromParser(attrs, parser, context)
      // The mark counts from the other lines, while `indentFirst` already holds the element's
      // margin and padding. So 50 from these and a mark of −30 give 20, which undoes what the
      // clipboard rendering does.
      const textIndent = parser.getMarkValue('text_indent')
      if (typeof textIndent !== 'number') return parsed
      return { ...parsed, indentFirst: Number(parsed.indentFirst ?? 0) + textIndent }
    }
  }
}

/** Adds the element's margins and padding to the indents. */
export function addElementIndents(attrs: AttrValues, dom: Element): AttrValues {
  // The first line gets the same left lengths as the others because its indent counts from the
  // same edge. The sums start from what `attrs` already has, so calls for nested elements add up.
  return addLengths(attrs, dom, {
    indentFirst: ['margin-left', 'padding-left'],
    indentLeft: ['margin-left', 'padding-left'],
    indentRight: ['margin-right', 'padding-right'],
  })
}

/** The rectangle with its left edge that much further right. */
export function moveStart(rect: TextRectInfo, shift: number): TextRectInfo {
  // The right edge stays where it is, so a negative shift makes the rectangle wider.
  return shift === 0 ? rect : { left: rect.left + shift, width: rect.width - shift }
}

/** px of its indent that only keep the paragraph in its column, which isn't copied with it */
function roomBesideColumn(paragraph: Node): number {
  // In a surrounding width of 600, a column of 400 accounts for 200 of the right indent; of an
  // indent of 230, a copy then keeps 30. Without a column width or a known surrounding rectangle,
  // nothing is taken off.
  const { columnWidth } = paragraph.attrs
  const outer = paragraphState(paragraph).parent_text_rect_info
  return columnWidth && outer ? outer.width - Number(columnWidth) : 0
}
