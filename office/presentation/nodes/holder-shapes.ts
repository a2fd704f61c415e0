/*
 * Draws the frame of a placeholder, whose paint may come from the page it inherits from. Masters
 * register as sources, slides as heirs, and layouts as both, so a change can travel from master to
 * layout to slide. `computePaint` returns the merged paint, and a JSON conversion can ask for such
 * effective values too. Frames on slides can also show a default outline, which editors draw and
 * erase directly in the DOM.
 */
import { placeholderGeometries } from '#office/drawing/geometry/shape-geometries.ts'
import type { ShapeGeometry } from '#office/drawing/geometry/shape-geometry.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { JsonConversionOptions } from '#office/model/marks/json-conversion.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { wantsEffectiveValues } from '#office/schema/effective-values.ts'
import { overrideAttrs } from '#office/schema/paragraph/merged-attrs.ts'
import type { OutlinePaint } from '../floating/outline.ts'
import {
  drawDefaultOutline,
  eraseDefaultOutline,
  needsDefaultOutline,
  setDefaultOutlineColor,
} from '../inheritance/default-outline.ts'
import { takeHolderType } from '../inheritance/holder.ts'
import {
  heirHolderShape,
  mergeHolderPaint,
  paintKeys,
  sourceHolderShape,
} from '../inheritance/holder-shape.ts'
import { registerUpdates } from '../state/register-updates.ts'
import { AbstractShapeType } from './shapes.ts'

/** The frame of a placeholder. */
export class HolderShapeType extends AbstractShapeType {
  get isHolderShape(): boolean {
    return true
  }

  override getGeometry(): ShapeGeometry {
    // The frame has the "text" geometry whatever the node's attributes say. The `!` relies on that
    // entry being in the map.
    return placeholderGeometries.get('text')!
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    // The filter makes the frame take the type from a parent that is a placeholder, and from no
    // other.
    map.register(map.FROM_PARENT, this.name, 'set_holder_type', 'isHolder', takeHolderType)
  }

  override computePaint(node: Node): OutlinePaint {
    return mergeHolderPaint(node)
  }

  override computeJsonConversionAttrs(node: Node, options: JsonConversionOptions): AttrValues {
    const attrs = super.computeJsonConversionAttrs(node, options)
    // The node's own attributes may lack paint that it inherits. When effective values are wanted,
    // those under `paintKeys` are taken from the state; otherwise the stored attributes go out
    // unchanged. A node without state counts as having nothing to override.
    return wantsEffectiveValues(options) ? overrideAttrs(attrs, paintKeys, node.state ?? {}) : attrs
  }
}

export class MasterHolderShapeType extends HolderShapeType {
  get isMasterHolderShape(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, sourceHolderShape)
  }
}

export class LayoutHolderShapeType extends HolderShapeType {
  get isLayoutHolderShape(): boolean {
    return true
  }

  /**
   * A layout needs both sets, since it inherits from its master and is itself inherited from by
   * slides.
   */
  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, heirHolderShape)
    registerUpdates(map, this, sourceHolderShape)
  }
}

export class SlideHolderShapeType extends HolderShapeType {
  get isSlideHolderShape(): boolean {
    return true
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, heirHolderShape)
    registerUpdates(map, this, {
      UPDATE_START: { set_default_stroke_color: setDefaultOutlineColor },
    })
  }

  // For editors, which outline a placeholder as long as it shows nothing.

  checkDefaultStroke(node: Node): boolean {
    return needsDefaultOutline(node)
  }

  /**
   * Draws without asking whether the outline is needed; `maybeDrawDefaultStroke` asks first. A
   * node that has no element or no shape group is passed over.
   */
  drawDefaultStroke(node: Node): void {
    const group = node.dom && this.getShapeGroupDOM(node.dom)
    if (group) drawDefaultOutline(node, group)
  }

  eraseDefaultStroke(node: Node): void {
    const group = node.dom && this.getShapeGroupDOM(node.dom)
    if (group) eraseDefaultOutline(group)
  }

  maybeDrawDefaultStroke(node: Node): void {
    if (this.checkDefaultStroke(node)) this.drawDefaultStroke(node)
  }

  /**
   * The opposite test to that of `maybeDrawDefaultStroke`: it erases only where no default outline
   * is needed.
   */
  maybeEraseDefaultStroke(node: Node): void {
    if (!this.checkDefaultStroke(node)) this.eraseDefaultStroke(node)
  }

  /**
   * Brings the outline in line with what the placeholder shows now, so it can be called after any
   * change. The two steps ask `checkDefaultStroke` separately and act on opposite answers. That
   * answer must not depend on the outline itself, or the second step would erase what the first
   * has just drawn.
   */
  setDefaultStroke(node: Node): void {
    this.maybeDrawDefaultStroke(node)
    this.maybeEraseDefaultStroke(node)
  }
}
