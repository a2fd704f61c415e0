import { DrawingGeometryInfo } from '#office/drawing/geometry/drawing-geometry-info.ts'
import type { DrawingJson, NodeJson } from '../../document-json.ts'
import { configOf } from '../../node-attrs.ts'
import { toThousandths } from '../../round.ts'
import type { Box } from '../figure.ts'
import { overlayWidth, widthBeforeOverlays } from '../placed-drawing.ts'
import type { DrawnNode } from './drawing-nodes.ts'

export type Frame = Pick<Box, 'left' | 'top' | 'width' | 'height'>

/** Places a node by its distance from the upper left corner of the frame. */
export function moveInto(node: NodeJson, box: Box, frame: Frame, changes?: DrawingJson): NodeJson {
  const left = toThousandths(box.left - frame.left)
  const top = toThousandths(box.top - frame.top)
  const config: DrawingJson = { ...configOf(node) }
  if (left) config.left = left
  if (top) config.top = top
  return { ...node, attrs: { ...node.attrs, config: { ...config, ...changes } } }
}

/**
 * Lets drawings in a line stand on top of each other: the first one takes the whole frame's room, the
 * others next to none and are moved back into it by their paddings.
 */
export function stack(nodes: readonly DrawnNode[], frame: Frame): NodeJson[] {
  const firstWidth = widthBeforeOverlays(frame.width, nodes.length - 1)
  return nodes.map((node, index) =>
    moveOver(node, frame, {
      start: index ? firstWidth + (index - 1) * overlayWidth : 0,
      width: index ? overlayWidth : firstWidth,
    }),
  )
}

/** Moves a node to its place in the frame by its paddings, though it takes `width` px of the line, from `start` on. */
export function moveOver(
  { node, box }: DrawnNode,
  frame: Frame,
  { start, width }: { readonly start: number; readonly width: number },
): NodeJson {
  const config = configOf(node)
  const info = DrawingGeometryInfo.createFromShape({ ...config, schema: node.type })!
  const seen = info.getViewRect()
  const stroke = info.getStrokeWidth()
  const left = box.left - frame.left + seen.l
  const top = box.top - frame.top + seen.t
  return moveInto(node, box, frame, {
    paddingLeft: toThousandths(left - start - stroke),
    paddingRight: toThousandths(start + width - left - seen.w - stroke),
    paddingTop: toThousandths(top - stroke),
    paddingBottom: toThousandths(frame.height - top - seen.h - stroke),
  })
}
