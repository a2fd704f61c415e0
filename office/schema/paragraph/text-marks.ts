/*
 * Gives text blocks the attribute `textMarks` and keeps its merged value in the node's state. The
 * registered merge joins the inherited marks with the node's raw ones twice, once as JSON and once
 * as mark objects. Trimming and JSON conversion work on the raw and inherited JSON forms, and the
 * two parse methods fill the attribute from JSON or from a running parse.
 */
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import type { JsonConversionOptions } from '#office/model/marks/json-conversion.ts'
import { type MarkJsonSet, mergeSetJSON } from '#office/model/marks/mark-json.ts'
import { type MarkSet, noMarks } from '#office/model/marks/mark-set.ts'
import { mergePair } from '#office/model/marks/merge-pair.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ParseContext, RunningParse } from '#office/model/schema/parse-context.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import { STATE_REDRAW } from '#office/model/state/ranks.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import { AttrGroup } from '../attr-group.ts'
import { addActiveMarks, readMarksJson } from '../marks/parsed-marks.ts'
import { paragraphState } from '../node-state.ts'
import { convertMarksAttr, trimMarksAttr } from './marks-attr.ts'
import { mergeWhenStale } from './merged-attrs.ts'
import { hasFlag, type TextblockClass } from './textblock-class.ts'

export const marksAttrs = {
  /** Links and comments are on text, never on the paragraph mark. */
  textMarks: AttrSpec.createOptional({
    empty_value: emptyArray,
    normalizer: AttrSpec.createMarksNormalizer(({ _ }) => _ !== 'link' && _ !== 'tracking'),
    clearable: true,
  }),
} satisfies AttrMap

/** The style of the paragraph mark, `textMarks`. The text has what the paragraph inherits, not what is set for the mark. */
export function MarksBlock<B extends TextblockClass>(Base: B) {
  // The flag is looked up on the prototype, so a wrong base class fails as soon as the mixin is
  // applied and not when a first node is made.
  if (!hasFlag(Base, 'isTextblock')) throw new Error('Unable to mixin MarksBlock to non-Textblock.')

  // The group is built from `marksAttrs` under the three property names given here, and the class
  // below extends it, so its `super` calls go through the group to `Base`.
  const Group = AttrGroup(Base, marksAttrs, {
    specs: 'marksAttrs',
    names: 'marksAttrsList',
    empty: 'defaultMarksAttrs',
  })
  return class MarksBlockType extends Group {
    get isMarksBlock(): boolean {
      return true
    }

    getInheritedTextMarksJSON(node: Node): MarkJsonSet {
      // A node whose state has no inherited marks gets an empty list here and `noMarks` below, so
      // the merge needs no case of its own for it.
      return paragraphState(node).inherited_text_marks_json ?? emptyArray
    }

    getInheritedTextMarks(node: Node): MarkSet {
      return paragraphState(node).inherited_text_marks ?? noMarks
    }

    mergeTextMarks(node: Node): number {
      // Both forms are merged from the same two sources, with the inherited marks as first
      // argument and the node's own as second. A change to one call needs the same change in the
      // other, or the JSON and the mark objects in the state would disagree.
      const json = mergeSetJSON(this.getInheritedTextMarksJSON(node), node.textMarksRawJSON)
      node.setState('text_marks_json', json)
      node.setState('text_marks', mergePair(this.getInheritedTextMarks(node), node.textMarksRaw))
      return STATE_REDRAW
    }

    registerMarksBlock(map: StateMap): void {
      const merge = mergeWhenStale(node => this.mergeTextMarks(node))
      map.register(map.SELF_START, this.name, 'merge_text_marks', null, merge)
    }

    override trimNode(node: Node, options?: object): Node | null | undefined {
      const trimmed = super.trimNode(node, options) ?? node
      // The inherited marks come from the state of the node passed in, while the raw marks come
      // from the trimmed one, so changes made by the base class count.
      const inherited = this.getInheritedTextMarksJSON(node)
      return trimMarksAttr(trimmed, 'textMarks', trimmed.textMarksRawJSON, inherited)
    }

    override computeJsonConversionAttrs(node: Node, options: JsonConversionOptions): AttrValues {
      const attrs = super.computeJsonConversionAttrs(node, options)
      const { textMarksRawJSON, textMarksJSON } = node
      return convertMarksAttr(attrs, 'textMarks', textMarksRawJSON, textMarksJSON, options)
    }

    override renderAttrsJson(attrs: AttrValues, node: Node, options: RenderOptions): AttrValues {
      const rendered = super.renderAttrsJson(attrs, node, options)
      const textMarks = node.textMarksJSON
      // With no marks, what the base class rendered is returned as it is, without an empty list
      // added.
      return textMarks.length > 0 ? { ...rendered, textMarks } : rendered
    }

    override parseAttrsFromJson(
      attrs: AttrValues,
      json: AttrValues,
      context: ParseContext,
    ): AttrValues {
      // The attribute is taken out of the parsed values first. A missing or null one therefore
      // leaves no key behind, while a list, even an empty one, is put back after being read
      // against this schema.
      const { textMarks, ...parsed } = super.parseAttrsFromJson(attrs, json, context)
      return textMarks ? { ...parsed, textMarks: readMarksJson(textMarks, this.schema) } : parsed
    }

    override parseAttrsFromParser(
      attrs: AttrValues,
      parser: RunningParse,
      context: ParseContext,
    ): AttrValues {
      const parsed = super.parseAttrsFromParser(attrs, parser, context)
      // Marks that the base class has parsed are handed on to be added to, not thrown away.
      return { ...parsed, textMarks: addActiveMarks(parsed.textMarks, parser) }
    }
  }
}
