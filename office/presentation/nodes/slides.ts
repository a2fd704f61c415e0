/*
 * Defines the pages of a presentation: masters, layouts, and the slides that refer to both by id.
 * The shared base class draws a page as one element with its objects inside. The concrete types
 * differ in their attributes, their node class and the table of updates they register; those
 * tables, not these classes, work out the state. Ids matter most here, because the link from a
 * slide to its master and layout is nothing but a stored id.
 */
import { randomId } from '#common/random-id.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import type { NodeClass } from '#office/model/schema/node-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { mixinChildHighlight } from '../highlights/outline-highlight.ts'
import { AbstractSlideNode } from '../slides/abstract-slide-node.ts'
import { LayoutNode, MasterNode, SlideNode } from '../slides/slide-nodes.ts'
import { registerUpdates } from '../state/register-updates.ts'
import { layout, master, slide } from '../state/slide-updates.ts'
import { SlideTypeBase } from './slide-type-base.ts'
import { transitionAttr } from './transition-attr.ts'

/** A master, a layout or a slide. */
export class AbstractSlideType extends mixinChildHighlight(SlideTypeBase) {
  get isAbstractSlide(): boolean {
    return true
  }

  override get selectable(): boolean {
    return true
  }

  override get canSelectionLeave(): boolean {
    return false
  }

  override get Node(): NodeClass {
    return AbstractSlideNode
  }

  /**
   * The objects on the page go straight into this element, with no wrapper between. The class name
   * is the same for masters, layouts and slides.
   */
  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    const attrs = { class: 'orli-o-slide-base-slide' }
    return ['div', this.renderAttrs(attrs, node, options), contentHole]
  }

  /**
   * Unlike the base class, this leaves out the content hole even though a page has children, so
   * the copied element is an empty `div` without the objects on the page.
   */
  override toCopyDOM(): RenderSpec {
    return ['div']
  }
}

/** Slides name masters and layouts by their ids, so copies keep them. */
const namedId = AttrSpec.create({ default: () => randomId() })

/**
 * The spec is shared with `layoutAttrs`. Its default is a function, so that masters and layouts
 * stored without an id don't all get one and the same value.
 */
export const masterAttrs = { id: namedId } satisfies AttrMap

export class MasterType extends AbstractSlideType {
  get isMaster(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, master)
  }

  override get attrs(): AttrMap {
    return masterAttrs
  }

  override get Node(): NodeClass {
    return MasterNode
  }
}

export const layoutAttrs = {
  id: namedId,
  /** for people; nothing here reads it */
  layout_name: AttrSpec.optional,
} satisfies AttrMap

export class LayoutType extends AbstractSlideType {
  get isLayout(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, layout)
  }

  override get attrs(): AttrMap {
    return layoutAttrs
  }

  override get Node(): NodeClass {
    return LayoutNode
  }
}

/** One effect on one object of a slide. Kept, but not shown. */
const animationAttrs = {
  id: AttrSpec.id,
  nodeId: AttrSpec.optional,
  type: AttrSpec.optional,
  start: AttrSpec.optional,
  duration: AttrSpec.optional,
  options: AttrSpec.optional,
} satisfies AttrMap

/**
 * `master_id` and `layout_id` hold the `id` of a master and of a layout. The slide's own id uses
 * `AttrSpec.id` instead of the spec of those two, which is made for ids that copies must keep.
 */
export const slideAttrs = {
  master_id: AttrSpec.empty,
  layout_id: AttrSpec.empty,
  id: AttrSpec.id,
  /** kept, but nothing here reads it: every slide is drawn */
  is_visible: AttrSpec.create({ default: true }),
  transition: transitionAttr,
  animations: AttrSpec.createOptional({
    array: AttrSpec.create({ deep: animationAttrs }),
    // They name objects by their ids, and copied objects get new ones: copies of the slide keep them aside.
    copyable: -1,
  }),
} satisfies AttrMap

export class SlideType extends AbstractSlideType {
  get isSlide(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, slide)
  }

  /**
   * Turns copying back on, which `SlideTypeBase` turns off. Masters and layouts keep the base's
   * false, so of the three kinds of page only slides can be copied.
   */
  override get copyable(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return slideAttrs
  }

  override get Node(): NodeClass {
    return SlideNode
  }
}
