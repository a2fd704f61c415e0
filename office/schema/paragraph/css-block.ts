/*
 * Gives a textblock class its alignment, line height, line box and vertical paddings. A merge
 * registered in the state map combines a node's own attributes with the inherited ones and keeps
 * the result in the node's state as `css_attrs`, from which rendering, block marks and JSON
 * conversion read. Trimming compares the own values with the inherited ones instead. Line height
 * and line box are rivals throughout: a line height set on the paragraph puts the box out of
 * action, so merging, trimming and exporting each treat that pair specially.
 */
import { without } from 'es-toolkit'
import { pxFromPt } from '#common/css-units.ts'
import { own } from '#common/own.ts'
import { singleLineHeight } from '#common/text/engine-measures.ts'
import { readLineBox } from '#common/text/lines/line-box.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import { isAttrSet } from '#office/model/attrs/merge-attrs.ts'
import type { JsonConversionOptions } from '#office/model/marks/json-conversion.ts'
import { type MarkSet, setFrom } from '#office/model/marks/mark-set.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderAttrs } from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/add-inline-style.ts'
import type { ParseContext, RunningParse } from '#office/model/schema/parse-context.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { AttrGroup } from '../attr-group.ts'
import { wantsEffectiveValues } from '../effective-values.ts'
import { type CssAttrs, paragraphState } from '../node-state.ts'
import { addLengths } from './element-lengths.ts'
import { mergeGroup, mergeWhenStale, overrideAttrs, trimGroup } from './merged-attrs.ts'
import { hasFlag, type TextblockClass } from './textblock-class.ts'

/**
 * One spec serves both sides, so a change here affects the space above and below alike.
 */
const padding = AttrSpec.createOptional({
  empty_value: 0,
  normalizer: 'nonNegativeNumber',
  clearable: true,
})

/** `CssAttrs` says what they mean. */
export const cssAttrs = {
  textAlign: AttrSpec.createOptional({
    empty_value: 'left',
    normalizer: ['left', 'right', 'center', 'justify'],
    clearable: true,
  }),
  lineHeight: AttrSpec.createOptional({
    empty_value: 1,
    normalizer: 'positiveNumber',
    clearable: true,
  }),
  lineBox: AttrSpec.createOptional({ normalizer: readLineBox, clearable: true }),
  paddingTop: padding,
  paddingBottom: padding,
} satisfies AttrMap

/** Alignment, line height and the space above and below. Derived types may add to `cssAttrs`. */
export function CssBlock<B extends TextblockClass>(Base: B) {
  // This runs when the class is built, so a wrong base fails at once and not with the first node.
  if (!hasFlag(Base, 'isTextblock')) throw new Error('Unable to mixin CssBlock to non-Textblock.')

  // The methods below go by `this.cssAttrList` and not by the keys of the constant, since a
  // derived class such as `ColoredParagraph` adds to `cssAttrs`.
  const Group = AttrGroup(Base, cssAttrs, {
    specs: 'cssAttrs',
    names: 'cssAttrList',
    empty: 'defaultCssAttrs',
  })
  return class CssBlockType extends Group {
    /**
     * `declare` only narrows the type. A real field could be initialised to undefined on the
     * instance and hide the group's value.
     */
    declare readonly defaultCssAttrs: AttrValues & CssAttrs

    get isCssBlock(): boolean {
      return true
    }

    getCssAttrList(): readonly string[] {
      return this.cssAttrList
    }

    /**
     * Until a merge has stored `css_attrs`, the type's defaults stand in, without regard to
     * inherited values.
     */
    getCssAttrs(node: Node): CssAttrs {
      return paragraphState(node).css_attrs ?? this.defaultCssAttrs
    }

    /**
     * `HeadingBlock` overrides this to put the defaults of a heading level behind the style.
     * Callers therefore use the method and don't read the state themselves.
     */
    getInheritedCssAttrs(node: Node): CssAttrs {
      return paragraphState(node).inherited_css_attrs ?? this.defaultCssAttrs
    }

    /** The values as attribute marks, in which form the parser hands them on. */
    getBlockMarks(node: Node): MarkSet {
      // `parseAttrsFromParser` reads these two marks back under the same names. The paddings have
      // no mark here.
      const { textAlign, lineHeight } = this.getCssAttrs(node)
      return setFrom([
        this.schema.attrMarkType('text_align').create({ value: textAlign }),
        this.schema.attrMarkType('line_height').create({ value: lineHeight }),
      ])
    }

    mergeCssAttrs(node: Node): number {
      const inherited = this.getInheritedCssAttrs(node)
      if (!isAttrSet(node.attrs, 'lineHeight'))
        return mergeGroup(node, 'css_attrs', this.cssAttrList, inherited)
      // A line height that somebody sets wins over the line box that the file has for the paragraph or its style.
      const unboxed = { ...node.attrs, lineBox: null }
      // The box is taken off both sides, so that neither the paragraph's own nor its style's comes
      // through the merge. With an own line height of 1.5 and an inherited box, the result has 1.5
      // and no box. Both objects are copies; the node's attributes stay as they are.
      const below = { ...inherited, lineBox: null }
      return mergeGroup(node, 'css_attrs', this.cssAttrList, below, unboxed)
    }

    registerCssBlock(map: StateMap): void {
      const merge = mergeWhenStale(node => this.mergeCssAttrs(node))
      map.register(map.SELF_START, this.name, 'merge_css_attrs', null, merge)
    }

    /**
     * Where the base answers null or undefined, trimming goes on with the node as it was.
     */
    override trimNode(node: Node, options?: object): Node | null | undefined {
      const trimmed = super.trimNode(node, options) ?? node
      const inherited = this.getInheritedCssAttrs(node)
      // Beside a line box, a line height has an effect even where it is the inherited one: it wins over the box.
      const isBoxed = Boolean(own(node.attrs, 'lineBox') ?? inherited.lineBox)
      // Say that 1.2 is both the own and the inherited line height, and the style has a box.
      // Without the own 1.2, `mergeCssAttrs` would no longer see a line height that is set, and
      // the box would come back.
      const names = isBoxed ? without(this.cssAttrList, 'lineHeight') : this.cssAttrList
      return trimGroup(trimmed, names, inherited)
    }

    /**
     * A box in the merged values means that no own line height overrode it. Writing the line
     * height out beside it would make it look like one that was set, so it is left as the base has
     * it.
     */
    override computeJsonConversionAttrs(node: Node, options: JsonConversionOptions): AttrValues {
      const attrs = super.computeJsonConversionAttrs(node, options)
      if (!wantsEffectiveValues(options)) return attrs
      const css = this.getCssAttrs(node)
      const names = css.lineBox ? without(this.cssAttrList, 'lineHeight') : this.cssAttrList
      return overrideAttrs(attrs, names, css)
    }

    override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
      const { textAlign, paddingTop, paddingBottom, ...lines } = this.getCssAttrs(node)
      // The zero margins keep a browser's default margins for paragraphs from adding to the
      // paddings.
      return addInlineStyle(super.renderAttrsDom(attrs, node, options), {
        'text-align': textAlign,
        'line-height': cssLineHeight(lines),
        'padding-top': `${paddingTop}px`,
        'padding-bottom': `${paddingBottom}px`,
        'margin-top': '0px',
        'margin-bottom': '0px',
      })
    }

    /**
     * Margin and padding are summed: a `margin-top` of 8px and a `padding-top` of 4px give a
     * `paddingTop` of 12. As rendering writes zero margins, its own output comes back with the
     * same paddings.
     */
    override parseAttrsFromDom(attrs: AttrValues, dom: Element, context: ParseContext): AttrValues {
      const parsed = super.parseAttrsFromDom(attrs, dom, context)
      return addLengths(parsed, dom, {
        paddingTop: ['margin-top', 'padding-top'],
        paddingBottom: ['margin-bottom', 'padding-bottom'],
      })
    }

    override parseAttrsFromParser(
      attrs: AttrValues,
      parser: RunningParse,
      context: ParseContext,
    ): AttrValues {
      const parsed = super.parseAttrsFromParser(attrs, parser, context)
      // A value from the parser's marks wins over one that is already among the attributes.
      return {
        ...parsed,
        textAlign: parser.getMarkValue('text_align') ?? parsed.textAlign,
        lineHeight: parser.getMarkValue('line_height') ?? parsed.lineHeight,
      }
    }
  }
}

/** On pages, a line box alone says how high lines are. Where there is one, this is for programs that get a copy. */
function cssLineHeight({ lineHeight, lineBox }: Pick<CssAttrs, 'lineHeight' | 'lineBox'>): string {
  // `lineHeight` counts in single lines, so it has to be multiplied to become a CSS factor of the
  // font size. For a box 24px high and a size of 12pt, which is 16px, the factor is 1.500. A box
  // without a size gives its height in px, which also avoids dividing by zero.
  if (!lineBox) return String(singleLineHeight * lineHeight)
  const { height, size } = lineBox
  return size ? (height / pxFromPt(size)).toFixed(3) : `${height}px`
}
