/*
 * Gives a class of text blocks the optional attribute `tabStops` and works out which stops hold
 * for a node. The registered step merges the node's own stops with the inherited ones under
 * `tab_attrs` in the paragraph's state, and the getters read that state. Trimming compares the
 * node's own list with the inherited stops. Rendering to JSON writes the node's own list, while a
 * conversion that asks for effective values gets the merged one.
 */
import { own } from '#common/own.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import type { JsonConversionOptions } from '#office/model/marks/json-conversion.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import { wantsEffectiveValues } from '../effective-values.ts'
import { paragraphState, type TabAttrs } from '../node-state.ts'
import { mergeGroup, mergeWhenStale, withoutAttrs } from './merged-attrs.ts'
import type { TextblockClass } from './textblock-class.ts'

/** `TabStop` says what they mean. */
const tabStopSpecs = {
  pos: AttrSpec.createOptional({ normalizer: 'number' }),
  type: AttrSpec.createOptional({ normalizer: ['left', 'right', 'center'] }),
  leader: AttrSpec.createOptional({
    normalizer: ['none', 'dot', 'hyphen', 'underscore', 'middleDot', 'heavy'],
  }),
  reachesOut: AttrSpec.createOptional({ normalizer: 'boolean' }),
} satisfies AttrMap

/** A stop that doesn't say where it is would leave the text after a tab without a place. */
function normalizeTabStop(value: unknown): AttrValues | undefined {
  const stop = AttrSpec.normalizeAttrValues(tabStopSpecs, value)
  // The test is for undefined, so a stop at 0 is kept.
  return stop && own(stop, 'pos') !== undefined ? stop : undefined
}

export const tabAttrs = {
  tabStops: AttrSpec.createOptional({
    empty_value: emptyArray,
    normalizer: AttrSpec.createArrayNormalizer(normalizeTabStop),
    clearable: true,
  }),
} satisfies AttrMap

const tabAttrList = Object.keys(tabAttrs)

/** The tab stops of a paragraph. A list of its own, even an empty one, replaces that of its style. */
export function TabBlock<B extends TextblockClass>(Base: B) {
  return class TabBlockType extends Base {
    static getSelfPropertyName(): string {
      return 'TabBlock'
    }

    override get attrs(): AttrMap {
      return { ...super.attrs, ...tabAttrs }
    }

    getTabAttrList(): readonly string[] {
      return tabAttrList
    }

    getDefaultTabAttrValues(): TabAttrs {
      return noTabStops
    }

    getTabAttrValues(node: Node): TabAttrs {
      // Until the merge has filled the state, a node counts as having no stops, so callers needn't
      // check for a missing value.
      return paragraphState(node).tab_attrs ?? this.getDefaultTabAttrValues()
    }

    getInheritedTabAttrValues(node: Node): TabAttrs {
      return paragraphState(node).inherited_tab_attrs ?? this.getDefaultTabAttrValues()
    }

    registerTabBlock(map: StateMap): void {
      // The inherited stops are read when the merge runs, not when it is registered, so a changed
      // style is seen by the next merge.
      const merge = (node: Node) =>
        mergeGroup(node, 'tab_attrs', this.getTabAttrList(), this.getInheritedTabAttrValues(node))
      map.register(map.SELF_START, this.name, 'merge_tab_attrs', null, mergeWhenStale(merge))
    }

    /** An empty list that hides inherited stops stays. */
    override trimNode(node: Node, options?: object): Node | null | undefined {
      // When the base class returns nothing, the untrimmed node goes on, so this step has a node
      // to work with.
      const trimmed = super.trimNode(node, options) ?? node
      const stops = own(trimmed.attrs, 'tabStops')
      const isPlain = Array.isArray(stops) && stops.length === 0
      // With a stop inherited at 100, an own empty list has to stay, or the 100 would come back.
      // With nothing inherited, the empty list says no more than a missing attribute and is taken
      // off.
      if (!isPlain || this.getInheritedTabAttrValues(node).tabStops.length > 0) return trimmed
      return withoutAttrs(trimmed, this.getTabAttrList())
    }

    override computeJsonConversionAttrs(node: Node, options: JsonConversionOptions): AttrValues {
      const attrs = super.computeJsonConversionAttrs(node, options)
      return wantsEffectiveValues(options) ? { ...attrs, ...this.getTabAttrValues(node) } : attrs
    }

    override renderAttrsJson(attrs: AttrValues, node: Node, options: RenderOptions): AttrValues {
      const rendered = super.renderAttrsJson(attrs, node, options)
      const tabStops = own(node.attrs, 'tabStops')
      // An empty array is truthy, so an own empty list is written too and still hides the
      // inherited stops when it is read again.
      return tabStops ? { ...rendered, tabStops } : rendered
    }
  }
}

/**
 * Nodes without tab state share this one object, so it is frozen. The method above reads it only
 * when called, which is why it can be declared down here.
 */
const noTabStops: TabAttrs = Object.freeze({ tabStops: emptyArray })
