import { randomId } from '#common/random-id.ts'
import type { DomParseContext } from '#office/editing/parsing/dom-parse-context.ts'
import type { CustomParser } from '#office/editing/parsing/parse-options.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { ListBlockType } from '#office/model/schema/list-block-type.ts'
import type { ParseContext } from '#office/model/schema/parse-context.ts'
import { emptyObject } from '#office/model/values/empty.ts'
import { isListContainerType } from '../list-container.ts'
import { type ListInfo, type ListMap, listInfoAttrs } from '../list-map.ts'
import { createStoredList, fillLevels, type StoredList } from '../list-store.ts'
import { adaptList } from './adapt-list.ts'
import { changeIdsOfMap, changeListId } from './change-list-id.ts'
import { getListContext, type ListContext } from './list-context.ts'
import { ListItemStore, type ParsedItem } from './list-item-store.ts'

interface ListParserOptions {
  /** the lists of the container that the content goes into */
  readonly currentListMap?: ListMap | null
}

/** Turns the lists of one parse into list paragraphs, and joins them to the lists where they are put. */
export class ListParser extends ListItemStore implements CustomParser {
  static readonly parserName = 'list'

  /** of paragraphs */
  readonly type: ListBlockType
  parser: DomParseContext | null = null
  /** ids that lists copied from a document brought along */
  readonly parsedIds = new Set<string>()
  currentListMap: ListMap | null = null
  listContextBefore: ListContext | null = null
  listContextAfter: ListContext | null = null
  #listMap: ListMap | null = null

  constructor(type: ListBlockType) {
    super()
    this.type = type
  }

  getParsedIds(): ReadonlySet<string> {
    return this.parsedIds
  }

  getParseOptions(): ParseContext {
    return this.parser?.options ?? emptyObject
  }

  init(parser: DomParseContext, $pos: ResolvedPos | null, options: ListParserOptions): void {
    this.parser = parser
    this.currentListMap = options.currentListMap ?? findListMap(parser)
    if (!$pos) return
    const $inner = $pos.self?.isTextblock ? $pos.extend(0) : $pos
    this.listContextBefore = getListContext($inner, -1)
    this.listContextAfter = getListContext($inner, 1)
  }

  finish(node: Node, sliceFrom: number): Node {
    const adapted = adaptList(node, sliceFrom, this.listContextBefore, this.listContextAfter)
    const listMap = this.getContainer()?.map
    if (!listMap) return adapted
    // A copied list that the receiving container has, too, goes on there. All others get new ids, which no list has yet.
    const unknown = [...this.parsedIds].filter(
      id => !this.currentListMap || !Object.hasOwn(this.currentListMap, id),
    )
    const ids = new Map(unknown.map(id => [id, randomId()]))
    this.#listMap = changeIdsOfMap(listMap, ids)
    return ids.size > 0 ? changeListId(adapted, ids) : adapted
  }

  /** The lists that the receiving container has to take over. `finish`, which the parser calls before, works them out. */
  finishCustom(): { readonly listMap: ListMap | null } {
    const listMap = this.#listMap
    return { listMap: listMap && Object.keys(listMap).length > 0 ? listMap : null }
  }

  protected override createItem(element: Element): ParsedItem {
    const type = this.type.schema.nodeType('pseudo_list_item')
    const { listMarks } = type.parseAttrs(element, this.getParseOptions())
    return { node: element, marker: true, attrs: { listMarks } }
  }

  protected override createList(
    element: Element,
    level: number,
    parent: StoredList<Element> | null,
  ): StoredList<Element> {
    const type = this.type.getPseudoListType()
    const { id, ...look } = type.parseAttrs(element, this.getParseOptions())
    if (typeof id !== 'string' || !Array.isArray(look.configs)) {
      return super.createList(element, level, parent)
    }
    this.parsedIds.add(id)
    const info: ListInfo = AttrSpec.normalizeAttrValues(listInfoAttrs, look) ?? {}
    const configs = fillLevels(info.configs ?? [])
    return createStoredList(element, level, parent, id, { ...info, configs })
  }
}

/** Of the innermost container that is open where the parse begins. */
function findListMap({ top }: DomParseContext): ListMap | null {
  for (let open: typeof top | null = top; open; open = open.prev) {
    if (isListContainerType(open.type)) return (open.attrs.listMap as ListMap | undefined) ?? null
  }
  return null
}
