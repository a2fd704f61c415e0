/*
 * Defines the text blocks inside placeholders on masters, layouts and slides, which differ in how
 * they take part in inheritance. A master block is registered as a source of values, a layout
 * block as both heir and source, and a slide block as an heir. The shared base type registers the
 * merging of the placeholder text, and layouts and slides decide through their own
 * `mergeTextBlockAttr` how a value is merged. Masters and layouts also use list attributes that
 * make sure of an entry for the placeholder's own list.
 */
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import type { JsonConversionOptions } from '#office/model/marks/json-conversion.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderAttrs, RenderSpec } from '#office/model/rendering/render-spec.ts'
import type { NodeClass, NodeType } from '#office/model/schema/node-type.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { wantsEffectiveValues } from '#office/schema/effective-values.ts'
import { createListMapNormalizer, listContainerAttrs } from '#office/schema/lists/list-map.ts'
import { overrideAttrs } from '#office/schema/paragraph/merged-attrs.ts'
import { textBlockState } from '../floating/floating-state.ts'
import { holderListId } from '../holder-list.ts'
import { setListConfigs } from '../inheritance/heir-list-levels.ts'
import { takeHolderType } from '../inheritance/holder.ts'
import {
  HolderTextBlockNode,
  heirTextBlock,
  sourceTextBlock,
} from '../inheritance/holder-text-block.ts'
import { mergeValue } from '../inheritance/inherited-values.ts'
import { registerUpdates } from '../state/register-updates.ts'
import { DefaultTextWrapper } from './default-text-wrapper.ts'
import { SimpleTextBlockType } from './text-blocks.ts'

/**
 * State values under these keys take the place of the node's own attributes in JSON, when the
 * options ask for effective values.
 */
const effectiveKeys = ['vertical_align', 'padding', 'placeholderText']

export class HolderTextBlockType extends SimpleTextBlockType {
  get isHolderTextBlock(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return { ...super.attrs, placeholderText: AttrSpec.optional }
  }

  override get Node(): NodeClass {
    return HolderTextBlockNode
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    map.register(map.FROM_PARENT, this.name, 'set_holder_type', 'isHolderShape', takeHolderType)
    registerUpdates(map, this, {
      SELF_START: {
        // Called through `this`, so on a layout or slide block the override of
        // `mergeTextBlockAttr` further down does the merging.
        set_placeholder_text: node => this.mergeTextBlockAttr(node, 'placeholderText'),
      },
    })
  }

  override computeJsonConversionAttrs(node: Node, options: JsonConversionOptions): AttrValues {
    const attrs = super.computeJsonConversionAttrs(node, options)
    // A node without state passes an empty object, so there is nothing to override with.
    return wantsEffectiveValues(options)
      ? overrideAttrs(attrs, effectiveKeys, node.state ?? {})
      : attrs
  }
}

const normalizeListMap = createListMapNormalizer()

/**
 * On masters and layouts the paragraphs are the levels of one list, which styles the lists of slides. So that list is always
 * there: null stands for one that says nothing of its own.
 */
const levelListAttrs = AttrSpec.mergeTypeAttrs(listContainerAttrs, {
  listMap: {
    empty_value: { [holderListId]: null },
    // A map `{ a: x }` comes out as `{ a: x, [holderListId]: null }`, in a new object. The test is
    // for the key and not for its value, because null is a valid entry here. A map that has the
    // key, and a missing map, pass through as they are.
    normalizer: (value: unknown) => {
      const listMap = normalizeListMap(value) as object | undefined
      return listMap && !Object.hasOwn(listMap, holderListId)
        ? { ...listMap, [holderListId]: null }
        : listMap
    },
  },
})

export class MasterHolderTextBlockType extends HolderTextBlockType {
  get isMasterHolderTextBlock(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, { UPDATE_START: { set_list_configs: setListConfigs } })
    registerUpdates(map, this, sourceTextBlock)
  }

  override get listContainerAttrs(): AttrMap {
    return levelListAttrs
  }
}

export class LayoutHolderTextBlockType extends HolderTextBlockType {
  get isLayoutHolderTextBlock(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    // A layout stands in the middle of the chain: it is registered as an heir first and as a
    // source last, with the list configs in between.
    registerInheritance(map, this)
    registerUpdates(map, this, { UPDATE_START: { set_list_configs: setListConfigs } })
    registerUpdates(map, this, sourceTextBlock)
  }

  override mergeTextBlockAttr(node: Node, key: string): number {
    return mergeValue(node, key)
  }

  override get listContainerAttrs(): AttrMap {
    return levelListAttrs
  }
}

/**
 * The wrapper for default text is added at this level and not in the base type, so master and
 * layout blocks don't get it from here.
 */
export class SlideHolderTextBlockType extends DefaultTextWrapper(HolderTextBlockType) {
  get isSlideHolderTextBlock(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerInheritance(map, this)
  }

  override mergeTextBlockAttr(node: Node, key: string): number {
    return mergeValue(node, key)
  }

  override getDefaultTextWrapperAttrs(node: Node): RenderAttrs {
    // Without a text rectangle in the state the wrapper is "0px" wide; a rectangle 240 wide gives
    // "240px". `pointer-events: auto` lets the wrapper take the pointer even where an element
    // around it has that turned off.
    const width = `${textBlockState(node).text_rect?.width ?? 0}px`
    return { inline_style: { 'pointer-events': 'auto', width } }
  }

  override renderDefaultText(node: Node): RenderSpec {
    return this.renderAligned(node, this.toDefaultTextWrapperDOM(node))
  }
}

/** The lists of the text are worked out after what they inherit. */
function registerInheritance(map: StateMap, type: NodeType): void {
  registerUpdates(map, type, heirTextBlock)
  // Stays behind the registration above, because the new place of `set_list_info` has to take the
  // heir's updates into account.
  map.reorder(map.UPDATE_START, type.name, 'set_list_info')
}
