/*
 * Draws outlines that can be filled and can hold text. The updates of the base class put size,
 * geometry and paint into the node's state, and rendering reads them from there, so it shows
 * nothing useful before they have run. The frame has two layers of the same size, the SVG and a
 * wrapper for the text block. The DOM getters walk the same structure back from the frame's
 * element, so they have to change together with the render methods. Subclasses choose the geometry
 * and the attributes.
 */
import { randomId } from '#common/random-id.ts'
import { drawingSpecs } from '#office/drawing/drawing-specs.ts'
import type { FillConfig } from '#office/drawing/geometry/path-config.ts'
import { partLines } from '#office/drawing/geometry/path-shades.ts'
import {
  findGeometry,
  placeholderGeometries,
  shapeGeometries,
} from '#office/drawing/geometry/shape-geometries.ts'
import type { ShapeGeometry } from '#office/drawing/geometry/shape-geometry.ts'
import type { GeometryDefinition } from '#office/drawing/geometry/stored-outline.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { DrawnParts } from '#office/model/rendering/drawn-parts.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import { isEmptyTextBox } from '#office/model/schema/is-empty-text-box.ts'
import type { NodeClass } from '#office/model/schema/node-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { StateMap } from '#office/model/state/state-map.ts'
import { emptyObject } from '#office/model/values/empty.ts'
import { AbstractShapeNode } from '../floating/box-nodes.ts'
import { svgElementState } from '../floating/floating-state.ts'
import { type OutlinePaint, setTextArea } from '../floating/outline.ts'
import { registerUpdates } from '../state/register-updates.ts'
import { custGeomDefinition } from './custom-geometry-attr.ts'
import { fillAttrs, strokeAttrs } from './paint-attrs.ts'
import { frameStyle, SvgElementType } from './svg-element.ts'

export const unpaintedAttrs = { ...strokeAttrs(false), ...fillAttrs(false) } satisfies AttrMap

/**
 * `svg` has to stay the first child: the base class finds it as the frame's `firstElementChild`.
 * The text wrapper comes after it and so lies over the drawing.
 */
const parts = new DrawnParts('svg', 'textBlockWrapper')
const bodyGroups = new DrawnParts('pattern', 'shape', 'stroke', 'shades')

/** An outline with text in it. */
export class AbstractShapeType extends SvgElementType {
  get isAbstractShape(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return unpaintedAttrs
  }

  override get Node(): NodeClass {
    return AbstractShapeNode
  }

  override registerSelfLocalAttrsUpdateMap(map: StateMap): void {
    registerUpdates(map, this, { SELF_START: { calc_text_rect: setTextArea } })
  }

  /**
   * The base class gives `fill: false`, so its result has to be spread first. Only a value of
   * exactly `true` turns the fill on; a missing one leaves the shape unfilled.
   */
  override computePaint(node: Node): OutlinePaint {
    return {
      ...super.computePaint(node),
      fill: node.getAttrValue<boolean>('fill') === true,
      fill_config: node.attrs.fill_config as FillConfig | undefined,
    }
  }

  /** Of the picture that fills the shape: any fill that isn't a colour. */
  override getFileId(node: Node): string | undefined {
    // The leading `#` decides: `#ff0000` gives undefined, and any other text that isn't empty is
    // taken as the id of a picture. Colours in the state therefore have to be written with `#`.
    const fill = svgElementState(node).path_config?.fill
    return fill && !fill.startsWith('#') ? fill : undefined
  }

  /** Whether the shape has only an empty paragraph for text. */
  hasNoText({ firstChild: block }: Node): boolean {
    // Looks at the first child alone. The result is false, not true, if there is no child or if it
    // is a block of another kind.
    return block?.is('HidableTextBlock') === true && isEmptyTextBox(block)
  }

  getPatternGroupDOM(dom: Element): Element | null {
    return bodyGroups.find(this.getBodyGroupDOM(dom), 'pattern')
  }

  getPatternDOM(dom: Element): Element | null {
    return this.getPatternGroupDOM(dom)?.firstElementChild ?? null
  }

  /** The picture that fills the shape. */
  getImageDOM(dom: Element): Element | null {
    return this.getPatternDOM(dom)?.firstElementChild ?? null
  }

  getShapeGroupDOM(dom: Element): Element | null {
    return bodyGroups.find(this.getBodyGroupDOM(dom), 'shape')
  }

  getStrokeGroupDOM(dom: Element): Element | null {
    return bodyGroups.find(this.getBodyGroupDOM(dom), 'stroke')
  }

  getTextBlockWrapperDOM(dom: Element): Element | null {
    return parts.find(dom, 'textBlockWrapper')
  }

  getTextBlockDOM(dom: Element): Element | null {
    return this.getTextBlockWrapperDOM(dom)?.firstElementChild ?? null
  }

  /**
   * Finds the element by the `orliedit` attribute that the text block's `toRenderDOM` sets, not by
   * its depth, so it doesn't depend on the boxes for alignment around the text.
   */
  getEditableAreaDOM(dom: Element): Element | null {
    return this.getTextBlockDOM(dom)?.querySelector('[orliedit]') ?? null
  }

  override renderBody(node: Node): RenderSpec {
    const { width = 0, height = 0, path_config: config = {}, geometry } = svgElementState(node)
    const paint = this.getPaint(node)
    // SVG references look ids up in the whole page, so a fresh id for each drawing keeps two
    // shapes from using each other's pattern. For a plain colour or no fill it stays null, and no
    // shades are made.
    const patternId = this.getFileId(node) ? randomId() : null
    // The geometry can give a face a colour of its own, worked out from the path's `fill` and the
    // shape's. The path is copied to add it, as the raw paths belong to the state. Where no colour
    // comes out, the path goes on as it is.
    const paths = this.getRawPaths(node).map(path => {
      const color = config.fill && geometry?.getFillColor(path.fill, config.fill)
      return color ? { ...path, color } : path
    })
    // All faces are filled with the same picture. Filters, the "shades", make some of them lighter or darker, but mustn't
    // change the lines around them: `partLines` gives these paths of their own.
    const groups = bodyGroups.draw({
      pattern: drawingSpecs.createPatternGroup(patternId, config.fill, { width, height }),
      shape: drawingSpecs.createShapeGroup(
        paint,
        patternId ? partLines(paths) : paths,
        undefined,
        patternId,
      ),
      stroke: drawingSpecs.createShapeStrokeGroup(paint, paths),
      shades: patternId && drawingSpecs.createShadeGroup(patternId, paths),
    })
    return drawingSpecs.createGroup(...groups)
  }

  /**
   * The child nodes are put into the wrapper, which is why `getTextBlockDOM` takes its first
   * child.
   */
  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    const children = parts.draw({
      svg: this.renderSvg(node),
      textBlockWrapper: ['div', { inline_style: frameStyle(node) }, contentHole],
    })
    return ['div', this.renderFrameAttrs(node, options), ...children]
  }
}

/** The frame of a text box. */
export class TextShapeType extends AbstractShapeType {
  get isTextShape(): boolean {
    return true
  }

  override getGeometry(): ShapeGeometry {
    return placeholderGeometries.get('text')!
  }
}

export const shapeAttrs = {
  ...strokeAttrs(true),
  ...fillAttrs(true),
  shape_type: AttrSpec.create({ default: 'rect', empty_value: 'rect' }),
  /** the shape's adjust values by name */
  cust_points: AttrSpec.create({ default: emptyObject }),
  custGeomDefinition,
} satisfies AttrMap

export class SlideShapeType extends AbstractShapeType {
  get isShape(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return shapeAttrs
  }

  /**
   * A shape that `findGeometry` has nothing for is drawn as a rectangle, so rendering has an
   * outline even for an unknown `shape_type`.
   */
  override getGeometry({ attrs }: Node): ShapeGeometry {
    const definition = attrs.custGeomDefinition as GeometryDefinition | undefined
    return findGeometry(attrs.shape_type, definition) ?? shapeGeometries.get('rect')!
  }
}
