import type { FillConfig, PathConfig, StrokeConfig } from '#office/drawing/geometry/path-config.ts'
import { TransformedGeometryInfo } from '#office/drawing/geometry/transformed-geometry-info.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { STATE_NONE, STATE_REDRAW } from '#office/model/state/ranks.ts'
import { floatingState, svgElementState } from './floating-state.ts'

// What a box draws has the box's size, and an outline that its type knows.

/** How an outline is painted. The settings of a stroke or fill count only where there is one. */
export interface OutlinePaint {
  readonly stroke: boolean
  readonly stroke_config?: StrokeConfig
  readonly fill: boolean
  readonly fill_config?: FillConfig
}

export function takeSize(node: Node, box: Node): void {
  const { transform } = floatingState(box)
  node.setState('width', Math.abs(transform?.width ?? 0))
  node.setState('height', Math.abs(transform?.height ?? 0))
  node.setState('floating_transform', transform)
}

/** Works out the paint, but only if it may have changed. */
export function setPaint(node: Node, computePaint: () => OutlinePaint): number {
  const isCurrent = node.getState('cached_attrs') === node.attrs && !node.getState('inherit')
  if (isCurrent) return STATE_NONE
  const paint = computePaint()
  for (const [key, value] of Object.entries(paint)) node.setState(key, value)
  const { stroke, stroke_config, fill, fill_config } = paint
  const { geometry } = svgElementState(node)
  const config: PathConfig | undefined = geometry?.createPathConfig(
    stroke && stroke_config,
    fill && fill_config,
  )
  node.setState('path_config', config)
  return STATE_REDRAW
}

/** Keeps the outline until the box moves or the node changes. */
export function setShapeData(node: Node): number {
  const { geometry, geometryInfo: before, floating_transform: transform } = svgElementState(node)
  const isCurrent =
    before?.getGeometry() === geometry &&
    before?.getTransform() === transform &&
    node.getState('cached_attrs') === node.attrs
  if (isCurrent || !geometry || !transform) return STATE_NONE
  const size = { w: Math.abs(transform.width), h: Math.abs(transform.height) }
  const data = geometry.createGeometryData(size, node.attrs.cust_points as AttrValues | undefined)
  // The info is for the outline alone: `path_config` says how it is painted.
  node.setState('geometryInfo', new TransformedGeometryInfo(geometry, data, {}, {}, { transform }))
  return STATE_REDRAW
}

/** To be run after `setShapeData`, which works out the outline. */
export function setTextArea(node: Node): void {
  const { l, t, w, h } = svgElementState(node).geometryInfo!.getTextRect()
  node.setState('text_rect', { left: l, top: t, width: w, height: h })
}
