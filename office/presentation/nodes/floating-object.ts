/*
 * Gives the objects on a page their place, their identity and their common behavior. During a
 * state update, an object first takes over the placement of its parent, then merges its own
 * transform into it, and the result is kept in its state. The `getAbs` methods read that result,
 * so they need an update to have run. Meanwhile the shared presentation state knows the object as
 * the current floating node, from the start of its update to the end.
 */
import type { MatrixArray } from '#office/drawing/math/matrix-util.ts'
import type { TransformRecord } from '#office/drawing/math/transform-record.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import {
  contentHole,
  type RenderAttrs,
  type RenderSpec,
} from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/add-inline-style.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { SlideJsonOptions } from '#office/model/selection/presentation-parts.ts'
import { clearInheritFlag } from '#office/model/state/inherit-flag.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { floatingState } from '../floating/floating-state.ts'
import { mergeTransform, takeParentTransform } from '../floating/place.ts'
import { mixinChildHighlight } from '../highlights/outline-highlight.ts'
import { registerUpdates } from '../state/register-updates.ts'
import { SlideTypeBase } from './slide-type-base.ts'
import { transformAttr } from './transform-attr.ts'

export const floatingAttrs = { id: AttrSpec.id, transform: transformAttr() } satisfies AttrMap

/** What lies on a master, a layout or a slide: boxes, placeholders and groups. */
export class FloatingObjectType extends mixinChildHighlight(SlideTypeBase) {
  get isFloatingObject(): boolean {
    return true
  }

  override get selectable(): boolean {
    return true
  }

  override get canSelectionLeave(): boolean {
    return false
  }

  override get copyable(): boolean {
    return true
  }

  get groupable(): boolean {
    return true
  }

  /** Lines may be tied to it. The engine asks only this, never `lineConnectable` of the drawing in it. */
  get connectable(): boolean {
    return false
  }

  override get attrs(): AttrMap {
    return floatingAttrs
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    const takePlace = 'record_parent_transform_and_matrix'
    // The filter is null, so no kind of parent is singled out: a group hands down its placement
    // just as a page does.
    map.register(map.FROM_PARENT, this.name, takePlace, null, takeParentTransform)
    // `merge_transform` goes through `this`, so a subclass that overrides `mergeTransform` is
    // heard. Registering the imported function directly would bypass the override. The two
    // `UPDATE` steps belong together: without the last one, the shared state would go on naming
    // this object after its update is over.
    registerUpdates(map, this, {
      UPDATE_START: { set_global_floating_node: (node, state) => state.setFloatingNode(node) },
      SELF_START: { merge_transform: node => this.mergeTransform(node) },
      SELF_END: {
        clear_record_parent_transform_and_matrix: clearInheritFlag,
      },
      UPDATE_END: { clear_global_floating_node: (_node, state) => state.setFloatingNode() },
    })
  }

  /**
   * The call inside reaches the imported function, not this method, so it doesn't recurse.
   */
  mergeTransform(node: Node): number {
    return mergeTransform(node)
  }

  /** Where the object lies on the slide. */
  getAbsTransform(node: Node): Readonly<TransformRecord> {
    // The `!` checks nothing at run time. Before the first state update there may be no transform
    // to return.
    return floatingState(node).transform!
  }

  getAbsMatrix(node: Node): MatrixArray {
    return floatingState(node).transform_matrix!
  }

  /**
   * The stored transform counts from the parent, which means little once an object is copied out
   * of its group. The clipboard can therefore ask for the place on the slide instead. Both
   * conditions must hold; any other conversion keeps the stored value.
   */
  override computeJsonConversionAttrs(node: Node, options: SlideJsonOptions): AttrValues {
    const attrs = super.computeJsonConversionAttrs(node, options)
    if (options.target !== 'clipboard' || !options.use_abs_transform) return attrs
    return { ...attrs, transform: this.getAbsTransform(node) }
  }

  override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    const rendered = super.renderAttrsDom(attrs, node, options)
    // The classes rendered so far are kept behind the common one. The style is added through
    // `addInlineStyle` and not written into the spread, where an `inline_style` key would replace
    // the styles that are already there. Absolute position keeps objects from pushing each other
    // around.
    return addInlineStyle(
      { ...rendered, class: ['orli-o-slide-floating', rendered.class], 'data-id': node.attrs.id },
      { position: 'absolute' },
    )
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    return ['div', this.renderAttrs(null, node, options), contentHole]
  }
}
