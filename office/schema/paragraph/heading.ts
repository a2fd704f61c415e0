/*
 * Turns a paragraph class into one whose paragraphs may be headings: a `headingId` makes a
 * paragraph a heading, and `headingLevel` picks its looks. Inherited CSS values and text marks
 * come from the style in the node's state or, without one, from tables with an entry for each
 * level. List markers start from the same marks. Parsing takes the level from the tags h1 to h6
 * and the id from `orlihead`, and rendering writes them back, except that mere link targets keep
 * the plain tag.
 */
import { convertCssUnit } from '#common/css-units.ts'
import { own } from '#common/own.ts'
import { randomId } from '#common/random-id.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import { type MarkJsonSet, mergeSetJSON } from '#office/model/marks/mark-json.ts'
import { type MarkSet, noMarks, setFrom } from '#office/model/marks/mark-set.ts'
import { mergePair } from '#office/model/marks/merge-pair.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderAttrs } from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/add-inline-style.ts'
import type { ParseContext } from '#office/model/schema/parse-context.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import { STATE_REDRAW } from '#office/model/state/ranks.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import { AttrGroup } from '../attr-group.ts'
import { type CssAttrs, paragraphState } from '../node-state.ts'
import { clampedLevel } from './clamped-level.ts'
import { headingMaxLevel } from './heading-configs.ts'
import type { BasicParagraph } from './paragraph.ts'
import { hasFlag, type TextblockClass } from './textblock-class.ts'

/**
 * A level without an id has no effect on looks or tag, as the methods below ask for the id first.
 */
export const headingAttrs = {
  /** makes the paragraph a heading, and is where links inside the document lead */
  headingId: AttrSpec.createOptional({ copyable: 0, copyTransformer: () => randomId() }),
  headingLevel: clampedLevel(headingMaxLevel - 1),
  /** It only has the id of a heading, for links that lead to it: readers get plain text. */
  isLinkTarget: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
} satisfies AttrMap

/** pt */
const fontSizes = [24, 20, 16, 12, 11, 11]
// Not by `pxFromPt`: it gives other last digits, and what documents store is compared with these paddings.
const toPixels = (points: number) => convertCssUnit(points, 'pt', 'px')
/**
 * These lists and `fontSizes` need an entry for each level up to `headingMaxLevel - 1`, as levels
 * index them unchecked. The 20pt of level 0 become about 26.67px.
 */
const topPaddings = [20, 13, 10, 9, 0, 0].map(toPixels)
const bottomPaddings = [6, 4, 3, 3, 0, 0].map(toPixels)

/** Paragraphs that may be headings. What no style says of a heading, its level does. */
export function HeadingBlock<B extends TextblockClass<BasicParagraph>>(Base: B) {
  if (!hasFlag(Base, 'isCssBlock') || !hasFlag(Base, 'isMarksBlock')) {
    throw new Error('Unable to mixin HeadingBlock to non-CssBlock or non-MarksBlock.')
  }

  const Group = AttrGroup(Base, headingAttrs, {
    specs: 'headingAttrs',
    names: 'headingAttrsList',
    empty: 'defaultHeadingAttrs',
  })
  return class HeadingBlockType extends Group {
    get isHeadingBlock(): boolean {
      return true
    }

    get headingMaxLevel(): number {
      return headingMaxLevel
    }

    /** pt. Like all members here whose names end in `Map`, it is a list with an entry for each level. */
    get headingFontSizeMap(): readonly number[] {
      return fontSizes
    }

    get headingPaddingTopMap(): readonly number[] {
      return topPaddings
    }

    get headingPaddingBottomMap(): readonly number[] {
      return bottomPaddings
    }

    /**
     * Each entry starts from the type's defaults, so it also has what a derived class adds, such
     * as `backgroundColor`.
     */
    get defaultHeadingCssAttrsMap(): readonly CssAttrs[] {
      return topPaddings.map((paddingTop, level) => ({
        ...this.defaultCssAttrs,
        paddingTop,
        paddingBottom: bottomPaddings[level]!,
      }))
    }

    get defaultHeadingTextMarksMap(): readonly MarkSet[] {
      const fontSize = this.schema.markType('font_size')
      return fontSizes.map(value => setFrom([fontSize.create({ value })]))
    }

    /**
     * The same marks as in `defaultHeadingTextMarksMap`, as JSON. Both are made from `fontSizes`,
     * which keeps the two forms in step.
     */
    get defaultHeadingTextMarksJsonMap(): readonly MarkJsonSet[] {
      return fontSizes.map(value => [{ _: 'font_size', value }])
    }

    /**
     * The names are plain strings: whoever renames one of these getters has to change it here too.
     */
    override getFreezeList(): string[] {
      return [
        ...super.getFreezeList(),
        'defaultHeadingCssAttrsMap',
        'defaultHeadingTextMarksMap',
        'defaultHeadingTextMarksJsonMap',
      ]
    }

    hasHeading(node: Node): boolean {
      return headingIdOf(node) !== undefined
    }

    /**
     * The level is a valid index because `clampedLevel` keeps it from 0 to 5. Level 2, for
     * example, picks the third entry, which is 16pt among the font sizes.
     */
    #fallback<T>(node: Node, byLevel: readonly T[], ofText: T): T {
      return this.hasHeading(node) ? byLevel[headingLevelOf(node)]! : ofText
    }

    /**
     * A style's values replace those of the level as a whole. The two aren't mixed, so a style has
     * to bring its paddings along.
     */
    override getInheritedCssAttrs(node: Node): CssAttrs {
      const given = paragraphState(node).inherited_css_attrs
      return given ?? this.#fallback(node, this.defaultHeadingCssAttrsMap, this.defaultCssAttrs)
    }

    override getInheritedTextMarks(node: Node): MarkSet {
      const given = paragraphState(node).inherited_text_marks
      return given ?? this.#fallback(node, this.defaultHeadingTextMarksMap, noMarks)
    }

    override getInheritedTextMarksJSON(node: Node): MarkJsonSet {
      const given = paragraphState(node).inherited_text_marks_json
      return given ?? this.#fallback(node, this.defaultHeadingTextMarksJsonMap, emptyArray)
    }

    /** The marker of a heading has the heading's looks, unless its list says otherwise. */
    override mergeListMarks(node: Node): number {
      // Both forms are set or emptied together, so a paragraph that leaves its list keeps no marks
      // for a marker. The answer is a redraw even where nothing changed.
      const isItem = Boolean(paragraphState(node).list_config)
      node.setState('list_marks_json', isItem ? this.#markerMarksJson(node) : emptyArray)
      node.setState('list_marks', isItem ? this.#markerMarks(node) : noMarks)
      return STATE_REDRAW
    }

    /**
     * The order is the rule, from weakest to strongest: the heading's marks, those inherited for
     * the list, then the paragraph's own for its marker. `#markerMarks` has to keep the same
     * order.
     */
    #markerMarksJson(node: Node): MarkJsonSet {
      return mergeSetJSON(
        this.getInheritedTextMarksJSON(node),
        this.getInheritedListMarksJSON(node),
        node.listMarksRawJSON,
      )
    }

    #markerMarks(node: Node): MarkSet {
      const inherited = mergePair(
        this.getInheritedTextMarks(node),
        this.getInheritedListMarks(node),
      )
      return mergePair(inherited, node.listMarksRaw)
    }

    override parseAttrsFromDom(attrs: AttrValues, dom: Element, context: ParseContext): AttrValues {
      const parsed = super.parseAttrsFromDom(attrs, dom, context)
      const level = headingLevelOfTag(dom)
      if (level === undefined) return parsed
      // `||` also replaces an empty attribute. Whether the id is taken isn't asked here;
      // `HeadingParser` settles that by rewriting the attribute.
      const headingId = dom.getAttribute('orlihead') || randomId()
      return { ...parsed, headingId, headingLevel: level }
    }

    /**
     * Levels count from 0 and tags from 1, so level 0 becomes h1 and level 5 becomes h6.
     */
    override renderTag(node: Node): string {
      return isReadAsHeading(node) ? `h${headingLevelOf(node) + 1}` : super.renderTag(node)
    }

    override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
      const rendered = super.renderAttrsDom(attrs, node, options)
      if (!this.hasHeading(node)) return rendered
      // Link targets get the id as well, though they stop at the next line, before anything that
      // marks a heading for readers.
      const given = { ...rendered, orlihead: headingIdOf(node) }
      if (!isReadAsHeading(node)) return given
      // The clipboard gets the tag of a heading, whose words are bold by themselves.
      if (options.target === 'clipboard') return addInlineStyle(given, { 'font-weight': 'normal' })
      if (node.isEmpty) return given
      return { ...given, role: 'heading', 'aria-level': headingLevelOf(node) + 1 }
    }
  }
}

/** Any text; a paragraph that has one is a heading. */
export function headingIdOf(node: Node): string | undefined {
  // Null becomes undefined, since callers compare with undefined alone to tell whether there is a
  // heading.
  return (own(node.attrs, 'headingId') as string | null | undefined) ?? undefined
}

function isReadAsHeading(node: Node): boolean {
  return headingIdOf(node) !== undefined && !node.getAttrValue('isLinkTarget')
}

/** 0 to 5 */
export function headingLevelOf(node: Node): number {
  // An answer of 0 doesn't prove a heading: a paragraph without a level gives it too. Ask
  // `headingIdOf` first, as `styleLevelOf` does.
  return node.getAttrValue<number>('headingLevel') ?? 0
}

/** Of h1 to h6. */
export function headingLevelOfTag(dom: Element): number | undefined {
  // HTML documents report tag names in capitals, hence the `i`. The pattern spans the whole name,
  // so `HEADER` and `HR` give undefined, while `H3` gives 2.
  const digit = /^h([1-6])$/i.exec(dom.tagName)?.[1]
  return digit === undefined ? undefined : Number(digit) - 1
}
