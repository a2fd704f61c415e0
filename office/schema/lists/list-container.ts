import { own } from '#common/own.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { JsonConversionOptions } from '#office/model/marks/json-conversion.ts'
import { hasSelfPropertyName } from '#office/model/mixins/self-property-name.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { listIdOf } from '#office/model/schema/list-block-type.ts'
import type { NodeMatcher, NodeType } from '#office/model/schema/node-type.ts'
import type { ParseContext, RunningParse } from '#office/model/schema/parse-context.ts'
import type { GlobalState } from '#office/model/state/global-state.ts'
import { nextRaised } from '#office/model/state/raised-children.ts'
import { STATE_NONE, STATE_PASSING, STATE_SCAN } from '#office/model/state/ranks.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { emptyObject } from '#office/model/values/empty.ts'
import { mapValues } from '#office/model/values/records.ts'
import { AttrGroup, DescribedGroup } from '../attr-group.ts'
import { wantsEffectiveValues } from '../effective-values.ts'
import { type ListConfigs, listContainerState, paragraphState } from '../node-state.ts'
import type { TypeClass } from '../type-class.ts'
import { computeListLevels, restartListLevels } from './computed-levels.ts'
import { type ListLevel, toListLevelJson } from './level-attrs.ts'
import { type ListMap, listContainerAttrs, listInfoAttrs } from './list-map.ts'
import { mixinListType } from './list-type.ts'
import { takeParsedListMap } from './parsed-list-attrs.ts'
import { trimListMap } from './trim-list-map.ts'

type ComputedListMap = Readonly<Record<string, ListConfigs>>

export type ListContainerType = InstanceType<ReturnType<typeof ListContainer>>

export function isListContainerType(type: NodeType): type is ListContainerType {
  return type.is('ListContainer')
}

/** A node type whose nodes hold the lists that the paragraphs inside refer to. */
export function ListContainer<B extends TypeClass>(Base: B) {
  if (!hasSelfPropertyName(Base, 'ContentEditable')) {
    throw new Error('Unable to mixin ListContainer to non-contentEditable.')
  }

  const WithListMap = AttrGroup(mixinListType(Base), listContainerAttrs, {
    specs: 'listContainerAttrs',
    names: 'listContainerAttrsList',
    empty: 'defaultListContainerAttrs',
  })
  const WithListInfo = DescribedGroup(WithListMap, listInfoAttrs, {
    specs: 'listInfoAttrs',
    names: 'listInfoAttrsList',
    empty: 'defaultListInfoAttrs',
  })
  return class ListContainerType extends WithListInfo {
    get isListContainer(): boolean {
      return true
    }

    getInheritedOrderedListConfigs(node: Node): readonly ListLevel[] {
      return node.getState('inherited_ol_configs', this.defaultOrderedListConfigs)
    }

    getInheritedBulletListConfigs(node: Node): readonly ListLevel[] {
      return node.getState('inherited_ul_configs', this.defaultBulletListConfigs)
    }

    /** What the levels of a list are where the list itself doesn't say. */
    getInheritedListConfigs(node: Node, type: string | undefined): readonly ListLevel[] {
      return type === 'ol'
        ? this.getInheritedOrderedListConfigs(node)
        : this.getInheritedBulletListConfigs(node)
    }

    getInheritedListConfigAttrs(node: Node, type: string | undefined, level: number): ListLevel {
      return this.getInheritedListConfigs(node, type)[level]!
    }

    /** Types call it as they register their update functions, after those that set what is inherited. */
    registerListContainer(map: StateMap): void {
      map.register(map.UPDATE_START, this.name, 'set_list_info', null, startListContainer)
      map.register(map.UPDATE_END, this.name, 'clear_list_info', null, endListContainer)
    }

    override trimNode(node: Node, options?: object): Node | null | undefined {
      const trimmed = super.trimNode(node, options) ?? node
      const listMap = storedListMap(trimmed)
      const rest = listMap && trimListMap(listMap, type => this.getInheritedListConfigs(node, type))
      return rest === listMap ? trimmed : trimmed.duplicateWithAttrs({ listMap: rest })
    }

    override computeJsonConversionAttrs(node: Node, options: JsonConversionOptions): AttrValues {
      const attrs = super.computeJsonConversionAttrs(node, options)
      const computed = listContainerState(node).list_map
      if (!wantsEffectiveValues(options) || !computed || !storedListMap(node)) return attrs
      const listMap = mapValues(computed, levels => ({
        indent: levels.list_indent,
        configs: levels.map(toListLevelJson),
      }))
      return { ...attrs, listMap }
    }

    /** The element itself says nothing of lists, but the parser knows those inside it. */
    override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> | undefined {
      const matcher: NodeMatcher = (_dom, context) =>
        context.parser ? this.parseAttrsFromParser({}, context.parser, context) : null
      return { ...super.matchDOMTag, 'div[orliedit]': matcher }
    }

    override parseAttrsFromParser(
      attrs: AttrValues,
      parser: RunningParse,
      context: ParseContext,
    ): AttrValues {
      return takeParsedListMap(super.parseAttrsFromParser(attrs, parser, context), parser)
    }
  }
}

export function storedListMap(node: Node): ListMap | undefined {
  return (own(node.attrs, 'listMap') as ListMap | null | undefined) ?? undefined
}

/** Numbers start anew, and every list paragraph of the container is visited, unless only texts changed. */
function startListContainer(node: Node, state: GlobalState): number {
  const keepsCount = updateChildCount(node)
  // Inside a container that counts its items all paragraphs are visited, those of this one too.
  if (!state.getListMap() && !needsCounting(node, keepsCount)) return STATE_NONE
  const { list_map: previous, inherited_levels: used } = listContainerState(node)
  const type = node.type as ListContainerType
  const inherited = {
    ol: type.getInheritedOrderedListConfigs(node),
    ul: type.getInheritedBulletListConfigs(node),
  }
  const isUnchanged =
    previous !== undefined &&
    node.state_rank < STATE_SCAN &&
    used?.ol === inherited.ol &&
    used.ul === inherited.ul
  const listMap = isUnchanged ? previous : computeLists(node, previous)
  if (isUnchanged) for (const levels of Object.values(listMap)) restartListLevels(levels)
  node.setState('list_map', listMap)
  node.setState('inherited_levels', inherited)
  state.pushListMap(listMap)
  return STATE_SCAN
}

/** Takes back what `startListContainer` has pushed, which is nothing where no list needs counting. */
function endListContainer(node: Node, state: GlobalState): void {
  if (state.getListMap() === listContainerState(node).list_map) state.popListMap()
}

function computeLists(node: Node, previous: ComputedListMap | undefined): ComputedListMap {
  const type = node.type as ListContainerType
  return mapValues(node.getAttrValue<ListMap>('listMap')!, (info, id) =>
    computeListLevels(
      id,
      info,
      type.getInheritedListConfigs(node, info?.type),
      previous && own(previous, id),
      node.schema,
    ),
  )
}

/**
 * False when all that changed is inside textblocks, or the look of paragraphs that are in no list. Where the container has
 * got or lost children, any changed paragraph may stand for one that was in a list.
 */
function needsCounting(container: Node, keepsCount: boolean): boolean {
  if (container.state_rank >= STATE_SCAN) return true
  const isOutsideLists = (child: Node, parent: Node) =>
    keepsCount && parent === container && isKnownOutsideLists(child)
  let hasChangedText = false
  const open: Node[] = [container]
  for (let node = open.pop(); node; node = open.pop()) {
    const { childCount } = node
    for (let i = nextRaised(node, 0); i < childCount; i = nextRaised(node, i + 1)) {
      const child = node.child(i)
      if (child.state_rank >= STATE_SCAN && !isOutsideLists(child, node)) return true
      if (child.state_rank < STATE_PASSING || child.isInline) continue
      if (child.isTextblock) hasChangedText = true
      else open.push(child)
    }
  }
  // Without a changed text, a list paragraph may have been taken out, which leaves no changed node behind.
  return !hasChangedText
}

/** Notes how many children the container has. Says whether it is as many as at the last update, in whatever version. */
function updateChildCount(container: Node): boolean {
  const { childCount } = container
  const known = listContainerState(container).last_extent
  const isSame = known?.childCount === childCount
  if (known) known.childCount = childCount
  else container.setState('last_extent', { childCount })
  return isSame
}

/** Whether the paragraph is in no list, and wasn't in one at its last update. */
function isKnownOutsideLists(node: Node): boolean {
  // Every update notes the attributes that it has seen. Before the first one, this very record stands there.
  const isNew = node.getState('cached_attrs') === emptyObject
  return node.isTextblock && !isNew && listIdOf(node) === null && !paragraphState(node).list_configs
}
