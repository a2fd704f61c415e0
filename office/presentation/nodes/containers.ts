/*
 * Groups the masters, the layouts and the slides of a presentation, with one container type for
 * each kind. They share a plain `div` with the children directly in it, and differ in the state
 * updates they register and in whether they can be printed or selected. The slide container also
 * carries settings for the slides as a whole and has them counted while the state is updated.
 */
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { PairUpdate, StateMap } from '#office/model/state/state-map.ts'
import { registerUpdates } from '../state/register-updates.ts'
import { countSlide, slideContainer } from '../state/slide-numbers.ts'
import { layoutContainer, masterContainer } from '../state/slide-updates.ts'
import { SlideTypeBase } from './slide-type-base.ts'
import { transitionAttr } from './transition-attr.ts'

/** Holds masters, layouts or slides. */
export class AbstractSlideContainerType extends SlideTypeBase {
  get isAbstractSlideContainer(): boolean {
    return true
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    const attrs = { class: 'orli-o-slide-base-slide-container' }
    return ['div', this.renderAttrs(attrs, node, options), contentHole]
  }
}

export class MasterContainerType extends AbstractSlideContainerType {
  get isMasterContainer(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, masterContainer)
  }

  /**
   * Set for masters only; the container of layouts keeps the answer of the base class.
   */
  override get printable(): boolean {
    return false
  }
}

export class LayoutContainerType extends AbstractSlideContainerType {
  get isLayoutContainer(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, layoutContainer)
  }
}

export const slideContainerAttrs = {
  // Whether slides show their number and the date, and title slides no number. Kept, but nothing here reads these three.
  page_num_enabled: AttrSpec.createOptional({ empty_value: true }),
  date_time_enabled: AttrSpec.createOptional({ empty_value: false }),
  page_num_skip_title: AttrSpec.createOptional({ empty_value: false }),
  transition: transitionAttr,
} satisfies AttrMap

export class SlideContainerType extends AbstractSlideContainerType {
  get isSlideContainer(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, slideContainer)
    // The root of a presentation makes its state a `PresentationState`, which this update asks for.
    const count = countSlide as PairUpdate
    // The count is tied to the moment before a child is updated, so it has moved on by the time
    // that the fields inside the slide ask for their number. Registered after the child, it would
    // leave them one behind. Children that don't answer to `isAbstractSlide` don't raise it.
    map.register(
      map.BEFORE_CHILD,
      this.name,
      'increase_global_slide_index',
      'isAbstractSlide',
      count,
    )
  }

  /**
   * Of the three containers, this is the one that overrides the answer of the base class.
   */
  override get selectable(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return slideContainerAttrs
  }
}
