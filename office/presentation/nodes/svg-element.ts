/*
 * Draws an element of a slide as a positioned frame with one SVG in it, and is the base for kinds
 * with more to show. Updates first fill the node's state: the size comes from the floating object
 * around it, then geometry, paint and shape data are set from the node itself. Rendering reads
 * that state and not the attributes. The SVG has four groups, and a subclass changes what it draws
 * by overriding the render method of a group or `getGeometry` and `computePaint`. The DOM getters
 * rely on the SVG being the frame's first child.
 */
import { drawingSpecs } from '#office/drawing/drawing-specs.ts'
import { fillKeys, type StrokeConfig, strokeKeys } from '#office/drawing/geometry/path-config.ts'
import { shapeGeometries } from '#office/drawing/geometry/shape-geometries.ts'
import type { DrawnPath, ShapeGeometry } from '#office/drawing/geometry/shape-geometry.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { DrawnParts } from '#office/model/rendering/drawn-parts.ts'
import type { RenderAttrs, RenderSlot, RenderSpec } from '#office/model/rendering/render-spec.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import type { PageSize } from '#office/schema/node-state.ts'
import { svgElementState } from '../floating/floating-state.ts'
import { type OutlinePaint, setPaint, setShapeData, takeSize } from '../floating/outline.ts'
import { mixinSvgHighlight } from '../highlights/outline-highlight.ts'
import { registerUpdates } from '../state/register-updates.ts'
import { strokeAttrs } from './paint-attrs.ts'
import { SlideTypeBase } from './slide-type-base.ts'

const svgElementAttrs = strokeAttrs(false)

/** The groups of its SVG: for highlights, for the drawing, for catching the pointer, and for what a kind adds. */
const svgGroups = new DrawnParts('border', 'body', 'trigger', 'addition')

/** What a box draws. */
export class SvgElementType extends mixinSvgHighlight(SlideTypeBase) {
  get isSvgElement(): boolean {
    return true
  }

  // For editors: whether lines may be tied to the outline, and which settings an outline and a fill have.

  get lineConnectable(): boolean {
    return true
  }

  get strokeConfigList(): readonly string[] {
    return strokeKeys
  }

  get fillConfigList(): readonly string[] {
    return fillKeys
  }

  override get attrs(): AttrMap {
    return svgElementAttrs
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    map.register(map.FROM_PARENT, this.name, 'set_size', 'isFloatingObject', takeSize)
    registerUpdates(map, this, {
      SELF_START: {
        // Called through `this`, so a kind of element picks its outline by overriding
        // `getGeometry` and needs no update of its own. The result is kept in the state, where
        // rendering finds it.
        set_geometry: node => node.setState('geometry', this.getGeometry(node)),
        // `computePaint` is passed as a callback and also called through `this`, so an override
        // can add to the paint, as `AbstractShapeType` does with the fill.
        set_path_config: node => setPaint(node, () => this.computePaint(node)),
        set_shape_data: setShapeData,
      },
    })
  }

  /** Stroke and fill, as the attributes have them. */
  computePaint(node: Node): OutlinePaint {
    return {
      stroke: node.getAttrValue<boolean>('stroke') === true,
      stroke_config: node.attrs.stroke_config as StrokeConfig | undefined,
      fill: false,
    }
  }

  getGeometry(_node: Node): ShapeGeometry {
    return shapeGeometries.get('rect')!
  }

  /**
   * Holds for subclasses only while they put the SVG before their other children; the getters of
   * the four groups all start from here.
   */
  getSvgDOM(dom: Element): Element | null {
    return dom.firstElementChild
  }

  getBorderGroupDOM(dom: Element): Element | null {
    return svgGroups.find(this.getSvgDOM(dom), 'border')
  }

  getBodyGroupDOM(dom: Element): Element | null {
    return svgGroups.find(this.getSvgDOM(dom), 'body')
  }

  getTriggerGroupDOM(dom: Element): Element | null {
    return svgGroups.find(this.getSvgDOM(dom), 'trigger')
  }

  getAdditionDOM(dom: Element): Element | null {
    return svgGroups.find(this.getSvgDOM(dom), 'addition')
  }

  /** For editors; nothing here calls it. */
  getCustomizeColors(node: Node): readonly string[] {
    // There is no paint before the first update, and the list is then empty. Missing entries are
    // dropped and not left as gaps: with a line of `#000000` and no fill the result is
    // `['#000000']`, so the position doesn't tell fill from stroke.
    const { fill, stroke } = svgElementState(node).path_config ?? {}
    return [fill, stroke].filter(color => color !== undefined)
  }

  override getHighlightSize(node: Node): PageSize {
    const { width = 0, height = 0 } = svgElementState(node)
    return { width, height }
  }

  override getHighlightGroupDOM(dom: Element): Element | null {
    return this.getBorderGroupDOM(dom)
  }

  /** The outline as it is, without what the kind of element adds to it. */
  getRawPaths(node: Node): readonly DrawnPath[] {
    // Empty until the shape data is in the state; drawing then goes on with no paths instead of
    // failing.
    return svgElementState(node).geometryInfo?.getRawPaths() ?? []
  }

  /** SVG attributes of the outline and what is inside it. */
  getPaint(node: Node): Readonly<Record<string, unknown>> {
    // A shallow copy, so a caller or an override can add keys without changing the state. Before
    // the paint is set this is an empty object.
    return { ...svgElementState(node).path_config }
  }

  /**
   * An empty group and not null, so that `getBodyGroupDOM` has an element to find even for kinds
   * that draw nothing.
   */
  renderBody(_node: Node): RenderSpec {
    return drawingSpecs.createGroup()
  }

  /**
   * Uses the same paths as the drawing, so the area that catches the pointer follows the outline
   * and not the box.
   */
  renderTrigger(node: Node): RenderSpec {
    return drawingSpecs.createTriggerGroup(this.getPaint(node), this.getRawPaths(node))
  }

  renderStroke(node: Node): RenderSpec {
    return drawingSpecs.createStrokeGroup(this.getPaint(node), this.getRawPaths(node))
  }

  /** Most kinds add nothing. */
  renderAddition(): RenderSlot {
    return null
  }

  /**
   * The highlight group starts empty and is there from the first drawing, so that highlights have
   * a place to go. The size is 0 by 0 until the parent's size has been taken.
   */
  renderSvg(node: Node): RenderSpec {
    const { width = 0, height = 0 } = svgElementState(node)
    const groups = svgGroups.draw({
      border: drawingSpecs.createGroup(),
      body: this.renderBody(node),
      trigger: this.renderTrigger(node),
      addition: this.renderAddition(),
    })
    return drawingSpecs.createSvg(width, height, ...groups)
  }

  renderFrameAttrs(node: Node, options: RenderOptions): RenderAttrs {
    return this.renderAttrs({ inline_style: frameStyle(node) }, node, options)
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    return ['div', this.renderFrameAttrs(node, options), this.renderSvg(node)]
  }
}

/** The element covers its box. */
export function frameStyle(node: Node): Record<string, string> {
  // Sets the size but no place: there is no `left` or `top` here. A width of 200 becomes `200px`,
  // and a size not yet known gives `0px`.
  const { width = 0, height = 0 } = svgElementState(node)
  return { position: 'absolute', width: `${width}px`, height: `${height}px` }
}
