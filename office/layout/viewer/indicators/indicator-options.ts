import type { BoundingBox } from '#office/drawing/math/bounding-box.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { DomPoint } from '#office/view/core/positions/caret-rects.ts'
import type { PageRange } from '#office/view/plugins/page-range.ts'
import type { Indicator } from './indicator.ts'

export interface IndicatorOptions {
  /** px in the element that the indicator's element is put into; each element gets its own */
  readonly rect?: BoundingBox
  /** a CSS colour */
  readonly color?: string
  /** of a collaborator */
  readonly name?: string
  /** shows at the end of a line that the selection goes on */
  readonly extend_line_end?: boolean
  /** where the caret is in the page, when that is known */
  readonly dom_result?: DomPoint
  /** where one line ends and the next begins: below 0, the caret stands at the end of the first one */
  readonly bias?: number
  /** brings up the page that the caret is on */
  readonly force_visible?: boolean
  readonly onDraw?: (data: IndicatorData) => void
}

/** What is drawn for a selection. */
export interface IndicatorData {
  /** absent when the selection has nothing to show */
  readonly indicator?: Indicator
  /** may look different when other pages are in view */
  readonly update?: boolean
  readonly sel: MultiSelection
  readonly options: IndicatorOptions
  /** the pages that it was drawn for; all of them when absent */
  readonly view_page?: PageRange
}
