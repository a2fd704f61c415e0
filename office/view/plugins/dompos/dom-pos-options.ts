import type { BoundingBox } from '#office/drawing/math/bounding-box.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'

/**
 * Where coordinates count from. Without options that is the view's own corner at zoom 1, inside an editable
 * node the corner of its text.
 */
export interface CoordsOptions {
  /** leaves them as the browser gives them */
  readonly useClientCoords?: boolean
  /** before the editable node that they are to count from */
  readonly residingPmEditor?: ResolvedPos | null
  /** above 0: only the horizontal extent of a rectangle counts, below 0 only the vertical one */
  readonly side?: number
  /** below 0: a caret sticks to what stands before it */
  readonly bias?: number
}

export interface CursorOptions extends CoordsOptions {
  /** counts from the view's corner, whatever the position lies in */
  readonly skip_editor?: boolean
}

/** A caret, which has no width, and what it was measured beside. */
export interface CursorRect extends BoundingBox {
  readonly dom: Node
}
