/*
 * Gives a paragraph class what it needs to stand in a list: attributes for its list, level and
 * marker marks, and lines that are moved in by the list's indent. The methods read the list's data
 * from the paragraph's state, which the steps added by registerListBlock take part in updating.
 * Paragraphs without such data get empty marks and unmoved lines. Trimming, conversion and parsing
 * let the base class work first and then treat the list's part of its result.
 */
import { markerPadding } from '#common/text/engine-measures.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import type { JsonConversionOptions } from '#office/model/marks/json-conversion.ts'
import type { MarkJsonSet } from '#office/model/marks/mark-json.ts'
import { type MarkSet, noMarks } from '#office/model/marks/mark-set.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { TextRectInfo } from '#office/model/schema/editable-type.ts'
import { listLevelOf } from '#office/model/schema/list-block-type.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import type { ParseContext, RunningParse } from '#office/model/schema/parse-context.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import { AttrGroup } from '../attr-group.ts'
import { listMarksSpec } from '../lists/level-attrs.ts'
import { listMaxLevel } from '../lists/list-max-level.ts'
import {
  getListText,
  isValidListBlock,
  mergeListMarks,
  registerListParagraph,
} from '../lists/list-paragraph.ts'
import { mixinListType } from '../lists/list-type.ts'
import { takeParsedList } from '../lists/parsed-list-attrs.ts'
import { getPseudoListType } from '../lists/pseudo-list.ts'
import { paragraphState } from '../node-state.ts'
import { clampedLevel } from './clamped-level.ts'
import { type IndentBlock, moveStart } from './indents.ts'
import { convertMarksAttr, trimMarksAttr } from './marks-attr.ts'
import { hasFlag, type TextblockClass } from './textblock-class.ts'

/**
 * Levels count from 0, so the highest is one below listMaxLevel. A level out of range is clamped,
 * not dropped: 12 becomes 8 and -1 becomes 0.
 */
export const listAttrs = {
  listId: AttrSpec.optional,
  listLevel: clampedLevel(listMaxLevel - 1),
  listMarks: listMarksSpec,
} satisfies AttrMap

type IndentedType = InstanceType<ReturnType<typeof IndentBlock<TextblockClass>>>

/** Paragraphs that may stand in a list: each names its list and its level there. */
export function ListBlock<B extends TextblockClass<IndentedType>>(Base: B) {
  // The check runs when the class is built, so a wrong order of mixins fails at once and not at
  // the first list. The methods below need baseIndent and the handling of marks from the base.
  if (!hasFlag(Base, 'isIndentBlock') || !hasFlag(Base, 'isMarksBlock')) {
    throw new Error('Unable to mixin ListBlock to non-IndentBlock or non-MarksBlock.')
  }

  const Group = AttrGroup(Base, listAttrs, {
    specs: 'listAttrs',
    names: 'listAttrsList',
    empty: 'defaultListAttrs',
  })
  class ListBlockType extends Group {
    get isListBlock(): boolean {
      return true
    }

    /** px on each side of a marker's text */
    get listItemPadding(): number {
      return markerPadding
    }

    getInheritedListMarksJSON(node: Node): MarkJsonSet {
      return paragraphState(node).list_config?.marks ?? emptyArray
    }

    getInheritedListMarks(node: Node): MarkSet {
      return paragraphState(node).list_config?.marks_instance ?? noMarks
    }

    /**
     * Inside this method the bare name is the imported function, so it does not call itself. The
     * same holds for the methods below that share a name with an import.
     */
    mergeListMarks(node: Node): number {
      return mergeListMarks(node)
    }

    registerListBlock(map: StateMap): void {
      registerListParagraph(map, this)
    }

    isValidListBlock(node: Node): boolean {
      return isValidListBlock(node)
    }

    getListText(node: Node): string {
      return getListText(node)
    }

    getPseudoListType(): NodeType {
      return getPseudoListType(this.schema)
    }

    getPseudoListItemType(): NodeType {
      return this.schema.nodeType('pseudo_list_item')
    }

    override getTextRectInfo(node: Node): TextRectInfo {
      const rect = super.getTextRectInfo(node)
      const levels = paragraphState(node).list_configs
      if (!levels) return rect
      const depth = listLevelOf(node) + 1
      // Level 0 is already one step in, hence the + 1. With a baseIndent of 30 and a list_indent
      // of 5, level 1 moves the start by 30 * 2 + 5 = 65, and a width of 600 shrinks to 535.
      return moveStart(rect, this.baseIndent * depth + levels.list_indent)
    }

    /** The marker hangs in the last step of the list's indent. */
    override getFirstTextRectInfo(node: Node): TextRectInfo {
      // The base's result already includes the list's indent, so one step back is enough: 65
      // becomes 35 and the width grows from 535 to 565.
      const rect = super.getFirstTextRectInfo(node)
      return paragraphState(node).list_configs ? moveStart(rect, -this.baseIndent) : rect
    }

    override trimNode(node: Node, options?: object): Node | null | undefined {
      // The base may return nothing, and then the node itself is trimmed further. The inherited
      // marks are read from the given node, whose state is known to belong to it.
      const trimmed = super.trimNode(node, options) ?? node
      const inherited = this.getInheritedListMarksJSON(node)
      return trimMarksAttr(trimmed, 'listMarks', trimmed.listMarksRawJSON, inherited)
    }

    override computeJsonConversionAttrs(node: Node, options: JsonConversionOptions): AttrValues {
      const attrs = super.computeJsonConversionAttrs(node, options)
      const { listMarksRawJSON, listMarksJSON } = node
      return convertMarksAttr(attrs, 'listMarks', listMarksRawJSON, listMarksJSON, options)
    }

    override parseAttrsFromParser(
      attrs: AttrValues,
      parser: RunningParse,
      context: ParseContext,
    ): AttrValues {
      // The base reads its attributes first, because takeParsedList works on its result.
      return takeParsedList(super.parseAttrsFromParser(attrs, parser, context), parser)
    }
  }
  return mixinListType(ListBlockType)
}
