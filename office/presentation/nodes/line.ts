import { drawingSpecs } from '#office/drawing/drawing-specs.ts'
import type { LineGeometry } from '#office/drawing/geometry/line-geometry.ts'
import { lineGeometries } from '#office/drawing/geometry/shape-geometries.ts'
import type { DrawnPath } from '#office/drawing/geometry/shape-geometry.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
import { emptyArray, emptyObject } from '#office/model/values/empty.ts'
import { svgElementState } from '../floating/floating-state.ts'
import { strokeAttrs } from './paint-attrs.ts'
import { SvgElementType } from './svg-element.ts'

/**
 * A copied line isn't tied to what the old one was tied to, unless that is copied with it. So copies keep the value aside
 * (`copyable`).
 */
const connection = AttrSpec.createOptional({ copyable: -1 })
const arrow = AttrSpec.createOptional({ empty_value: 'none' })

export const lineAttrs = {
  ...strokeAttrs(true),
  /** the ids of the objects that the ends are tied to, and where on their outlines */
  cxn_start_id: connection,
  cxn_start_index: connection,
  cxn_end_id: connection,
  cxn_end_index: connection,
  arrow_start: arrow,
  arrow_end: arrow,
  line_type: AttrSpec.create({ default: 'line', empty_value: 'line' }),
  cust_points: AttrSpec.create({ default: emptyObject }),
} satisfies AttrMap

interface LinePaths {
  readonly line: readonly DrawnPath[]
  readonly arrow: readonly DrawnPath[]
}

export class SlideLineType extends SvgElementType {
  get isLine(): boolean {
    return true
  }

  override get lineConnectable(): boolean {
    return false
  }

  override get attrs(): AttrMap {
    return lineAttrs
  }

  override getGeometry({ attrs }: Node): LineGeometry {
    return lineGeometries.get(attrs.line_type) ?? lineGeometries.get('line')!
  }

  /** The line is cut short where an arrow head covers it. */
  getLinePaths(node: Node): LinePaths {
    const { geometryInfo, path_config: config } = svgElementState(node)
    if (!geometryInfo) return { line: emptyArray, arrow: emptyArray }
    const geometry = this.getGeometry(node)
    const paths = geometry.getLineArrowPaths(
      geometryInfo.getGeometryData(),
      node.getAttrValue('arrow_start'),
      node.getAttrValue('arrow_end'),
      // SVG draws lines without a width 1 px wide.
      Number.parseFloat(String(config?.['stroke-width'])) || 1,
    )
    if (config?.stroke) geometry.fillAllPathsColor(paths.arrow, config.stroke)
    return paths
  }

  override renderBody(node: Node): RenderSpec {
    const config = this.getPaint(node)
    const { line, arrow } = this.getLinePaths(node)
    return drawingSpecs.createGroup(
      drawingSpecs.createLineGroup(config, line),
      drawingSpecs.createArrowGroup(config, arrow),
    )
  }

  override renderTrigger(node: Node): RenderSpec {
    const config = this.getPaint(node)
    const { line, arrow } = this.getLinePaths(node)
    return drawingSpecs.createGroup(
      drawingSpecs.createTriggerGroup(config, line),
      drawingSpecs.createTriggerGroup(config, arrow),
    )
  }
}
