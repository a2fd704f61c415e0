import { own } from '#common/own.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { RunningParse } from '#office/model/schema/parse-context.ts'
import { addElementIndents, baseIndent } from '../paragraph/indents.ts'
import { createListMapNormalizer, type ListMap } from './list-map.ts'
import type { ListItemStore } from './paste/list-item-store.ts'

// What the types of paragraphs and containers take from the lists around a parsed element.

function listParserOf(parser: RunningParse): ListItemStore | null {
  return parser.getCustomParser('list') as ListItemStore | null
}

/** The first block of an item is the list paragraph; the others are only moved under it. */
export function takeParsedList(attrs: AttrValues, parser: RunningParse): AttrValues {
  const lists = listParserOf(parser)
  const list = lists?.getList()
  if (!lists || !list) return attrs

  const item = lists.getItem()
  const indented = addIndent(item ? addElementIndents(attrs, item.node) : attrs, list.indent)
  if (lists.consumeItem()) return { ...indented, ...list.attrs, ...item?.attrs }
  return addIndent(indented, baseIndent * (list.level + 1))
}

function addIndent(attrs: AttrValues, indent: number): AttrValues {
  if (indent === 0) return attrs
  return {
    ...attrs,
    indentFirst: Number(attrs.indentFirst ?? 0) + indent,
    indentLeft: Number(attrs.indentLeft ?? 0) + indent,
  }
}

const normalizeListMap = createListMapNormalizer()

/**
 * The container takes the parser's own map, which gains the lists that are still to come. What the element
 * itself said of its lists goes into it.
 */
export function takeParsedListMap(attrs: AttrValues, parser: RunningParse): AttrValues {
  const container = listParserOf(parser)?.getContainer()
  if (!container) return attrs
  const given = normalizeListMap(own(attrs, 'listMap')) as ListMap | undefined
  for (const [id, info] of Object.entries(given ?? {})) container.map[id] ??= info
  return { ...attrs, ...container.attrs }
}
