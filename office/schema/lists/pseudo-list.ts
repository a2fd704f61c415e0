import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { MarkJsonSet } from '#office/model/marks/mark-json.ts'
import type { Node } from '#office/model/nodes/node.ts'
import {
  contentHole,
  type RenderAttrs,
  type RenderSpec,
} from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/add-inline-style.ts'
import { listLevelOf } from '#office/model/schema/list-block-type.ts'
import { NodeType } from '#office/model/schema/node-type.ts'
import type { ParseContext, RunningParse } from '#office/model/schema/parse-context.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { isRecord } from '#office/model/values/records.ts'
import { addActiveMarks, readMarksJson } from '../marks/parsed-marks.ts'
import { type ListConfig, paragraphState } from '../node-state.ts'
import { bulletFormatToCssListStyle, numFmtToCssListStyle } from './formats/html-list-styles.ts'
import { toListLevelJson } from './level-attrs.ts'
import { mixinListType } from './list-type.ts'

// In a document, list items are plain paragraphs. On the clipboard they stand in list elements, which these
// two types write and read; there are no nodes of them.

/** The element around copied items: one for each level. The node that it is drawn for is a paragraph. */
export class PseudoList extends mixinListType(NodeType) {
  static getSelfPropertyName(): string {
    return 'PseudoList'
  }

  /** No node has the type, so there is no derived state. The type of items leaves its unused. */
  override get enableLocalAttrs(): boolean {
    return false
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec | null {
    const level = shownLevel(node, options)
    return level ? [level.type, this.renderAttrs(null, node, options), contentHole] : null
  }

  override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    const rendered = super.renderAttrsDom(attrs, node, options)
    const level = shownLevel(node, options)
    if (options.target !== 'clipboard' || !level) return rendered
    const indent = paragraphState(node).list_configs!.list_indent
    const styled = addInlineStyle(rendered, {
      'margin-top': '0px',
      'margin-bottom': '0px',
      ...(level.level === 0 && { 'margin-left': `${indent}px` }),
      ...(level.format && { 'list-style-type': cssListStyle(level) }),
    })
    if (level.type === 'ul') return styled
    return { ...styled, start: firstNumber(node, level, options) }
  }

  override renderAttrsJson(attrs: AttrValues, node: Node, options: RenderOptions): AttrValues {
    const rendered = super.renderAttrsJson(attrs, node, options)
    const levels = paragraphState(node).list_configs
    if (!levels) return rendered
    return { ...rendered, id: levels.list_id, configs: levels.map(toListLevelJson) }
  }

  /** Levels whose marks the schema can't read are of no use: the elements then tell how the list looks. */
  override parseAttrsFromJson(
    attrs: AttrValues,
    json: AttrValues,
    context: ParseContext,
  ): AttrValues {
    const { configs, ...parsed } = super.parseAttrsFromJson(attrs, json, context)
    const levels = Array.isArray(configs) ? readLevels(configs, this.schema) : undefined
    return levels ? { ...parsed, configs: levels } : parsed
  }
}

function shownLevel(node: Node, { list_level: level = 0 }: RenderOptions): ListConfig | undefined {
  return paragraphState(node).list_configs?.[Number(level)]
}

function cssListStyle({ type, format }: ListConfig): string {
  if (type === 'ul') return bulletFormatToCssListStyle.get(format) ?? 'disc'
  return numFmtToCssListStyle.get(format) ?? 'decimal'
}

function readLevels(configs: readonly unknown[], schema: Schema): unknown[] | undefined {
  const levels: unknown[] = []
  for (const config of configs) {
    if (!isRecord(config) || !Array.isArray(config.marks)) {
      levels.push(config)
      continue
    }
    const marks = readMarksJson(config.marks, schema)
    if (!marks) return undefined
    levels.push({ ...config, marks })
  }
  return levels
}

const pseudoLists = new WeakMap<Schema, PseudoList>()

/** The type reads marks by the schema, which doesn't list it among its own types. */
export function getPseudoListType(schema: Schema): PseudoList {
  let type = pseudoLists.get(schema)
  if (!type) {
    type = new PseudoList('pseudo_list', schema)
    pseudoLists.set(schema, type)
  }
  return type
}

/** The attributes of the element around one copied item. */
export class PseudoListItem extends mixinListType(NodeType) {
  static getSelfPropertyName(): string {
    return 'PseudoListItem'
  }

  override renderAttrsJson(attrs: AttrValues, node: Node, options: RenderOptions): AttrValues {
    const rendered = super.renderAttrsJson(attrs, node, options)
    const listMarks = node.listMarksJSON
    return listMarks.length > 0 ? { ...rendered, listMarks } : rendered
  }

  override parseAttrsFromJson(
    attrs: AttrValues,
    json: AttrValues,
    context: ParseContext,
  ): AttrValues {
    const { listMarks, ...parsed } = super.parseAttrsFromJson(attrs, json, context)
    const marks: MarkJsonSet | undefined = readMarksJson(listMarks, this.schema)
    return marks ? { ...parsed, listMarks: marks } : parsed
  }

  /** The text around the item gives its style to the marker too. */
  override parseAttrsFromParser(
    attrs: AttrValues,
    parser: RunningParse,
    context: ParseContext,
  ): AttrValues {
    const parsed = super.parseAttrsFromParser(attrs, parser, context)
    return { ...parsed, listMarks: addActiveMarks(parsed.listMarks, parser) }
  }
}

/** A copy may begin in the middle of a list, whose items keep their numbers. */
function firstNumber(node: Node, level: ListConfig, { list_index: index }: RenderOptions): number {
  const number = paragraphState(node).list_path?.[level.level]
  if (number === undefined) return level.start + Number(index ?? 0)
  const isOuterLevel = level.level < listLevelOf(node)
  // For an outer level it is the number of the item before the copy, which begins with the next one.
  return isOuterLevel ? number + 1 : number
}
