/*
 * Reduces the boxes of a selection to one bounding box, from which markers and labels get their
 * place.
 */
import type { BoundingBox } from '#office/drawing/math/bounding-box.ts'
import { BoundingBoxUtil } from '#office/drawing/math/bounding-box-util.ts'
import type { PlacedNode } from '#office/drawing/math/expand-boxes.ts'
import type { MultiFloatingSelection } from '#office/model/selection/multi-floating-selection.ts'

/** px of the slide that the selected objects lie on */
export function boundsOfObjects(selection: MultiFloatingSelection): BoundingBox {
  const boxes: PlacedNode[] = []
  selection.forEachBox(box => {
    // The check also narrows the type to what the array takes; other boxes are left out.
    if (box.is('FloatingObject')) boxes.push(box)
  })
  return BoundingBoxUtil.fromNodeArray(boxes)
}
