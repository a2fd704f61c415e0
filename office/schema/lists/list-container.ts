/*
 * Gives an editable node type the lists that the paragraphs inside it refer to by id. During a
 * state update, one function runs at the start of a container and another at its end, and the
 * markers inside are worked out from what the container stores and inherits. Trimming removes what
 * a list merely repeats of the inherited levels; copying with effective values does the reverse
 * and writes all levels out. When a document is parsed, the lists come from the parser, not from
 * the container's element.
 */
import { own } from '#common/own.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { JsonConversionOptions } from '#office/model/marks/json-conversion.ts'
import { hasSelfPropertyName } from '#office/model/mixins/self-property-name.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeMatcher, NodeType } from '#office/model/schema/node-type.ts'
import type { ParseContext, RunningParse } from '#office/model/schema/parse-context.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { mapValues } from '#office/model/values/records.ts'
import { AttrGroup, DescribedGroup } from '../attr-group.ts'
import { wantsEffectiveValues } from '../effective-values.ts'
import { listContainerState } from '../node-state.ts'
import type { TypeClass } from '../type-class.ts'
import { endListContainer, startListContainer } from './count-items.ts'
import { type ListLevel, toListLevelJson } from './level-attrs.ts'
import { type ListMap, listContainerAttrs, listInfoAttrs } from './list-map.ts'
import { mixinListType } from './list-type.ts'
import { takeParsedListMap } from './parsed-list-attrs.ts'
import { trimListMap } from './trim-list-map.ts'

export type ListContainerType = InstanceType<ReturnType<typeof ListContainer>>

/**
 * Asks by the mixin's name: each call of `ListContainer` makes a new class, so there is no single
 * one for `instanceof`.
 */
export function isListContainerType(type: NodeType): type is ListContainerType {
  return type.is('ListContainer')
}

/** A node type whose nodes hold the lists that the paragraphs inside refer to. */
export function ListContainer<B extends TypeClass>(Base: B) {
  // Checked here so that a wrong base fails as soon as the class is defined, not when a document
  // is first updated.
  if (!hasSelfPropertyName(Base, 'ContentEditable')) {
    throw new Error('Unable to mixin ListContainer to non-contentEditable.')
  }

  const WithListMap = AttrGroup(mixinListType(Base), listContainerAttrs, {
    specs: 'listContainerAttrs',
    names: 'listContainerAttrsList',
    empty: 'defaultListContainerAttrs',
  })
  // These specs describe one entry of the `listMap`: its type, indent and configs.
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
      // Without inherited levels in the node's state, the defaults of the type apply.
      return node.getState('inherited_ol_configs', this.defaultOrderedListConfigs)
    }

    getInheritedBulletListConfigs(node: Node): readonly ListLevel[] {
      return node.getState('inherited_ul_configs', this.defaultBulletListConfigs)
    }

    /** What the levels of a list are where the list itself doesn't say. */
    getInheritedListConfigs(node: Node, type: string | undefined): readonly ListLevel[] {
      // Everything but "ol" counts as a bullet list, also an undefined type, which is what a list
      // stored as null has. This agrees with the empty value "ul" in `listInfoAttrs`.
      return type === 'ol'
        ? this.getInheritedOrderedListConfigs(node)
        : this.getInheritedBulletListConfigs(node)
    }

    getInheritedListConfigAttrs(node: Node, type: string | undefined, level: number): ListLevel {
      // The level must be one that the configs have, counted from 0.
      return this.getInheritedListConfigs(node, type)[level]!
    }

    /** Types call it as they register their update functions, after those that set what is inherited. */
    registerListContainer(map: StateMap): void {
      // Start and end belong together: both are registered under the type's name, one for entering
      // the container and one for leaving it.
      map.register(map.UPDATE_START, this.name, 'set_list_info', null, startListContainer)
      map.register(map.UPDATE_END, this.name, 'clear_list_info', null, endListContainer)
    }

    override trimNode(node: Node, options?: object): Node | null | undefined {
      // The base may return nothing; the node itself is then trimmed further.
      const trimmed = super.trimNode(node, options) ?? node
      const listMap = storedListMap(trimmed)
      // Inherited levels are asked of `node`, because `trimmed` may be a new copy. Each list is
      // compared with the defaults of its own type.
      const rest = listMap && trimListMap(listMap, type => this.getInheritedListConfigs(node, type))
      // If the same map comes back, or there was none, no new node is made.
      return rest === listMap ? trimmed : trimmed.duplicateWithAttrs({ listMap: rest })
    }

    override computeJsonConversionAttrs(node: Node, options: JsonConversionOptions): AttrValues {
      const attrs = super.computeJsonConversionAttrs(node, options)
      const computed = listContainerState(node).list_map
      // A container that stores no lists gets none in its JSON, even if its state has some.
      if (!wantsEffectiveValues(options) || !computed || !storedListMap(node)) return attrs
      // The type is left out: it only decides which levels are inherited, and here every level is
      // complete. `list_indent` is a property of the array of levels itself.
      const listMap = mapValues(computed, levels => ({
        indent: levels.list_indent,
        configs: levels.map(toListLevelJson),
      }))
      return { ...attrs, listMap }
    }

    /** The element itself says nothing of lists, but the parser knows those inside it. */
    override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> | undefined {
      // Outside a running parse there are no lists to collect.
      const matcher: NodeMatcher = (_dom, context) =>
        context.parser ? this.parseAttrsFromParser({}, context.parser, context) : null
      // Comes after the matchers of the base, so it replaces one for the same selector.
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
  // Reads only an attribute that the node itself has. Null and a missing one both become
  // undefined, so callers need a single check.
  return (own(node.attrs, 'listMap') as ListMap | null | undefined) ?? undefined
}
