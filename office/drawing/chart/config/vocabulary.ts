/** The texts that a chart's JSON stores, and what counts where it stores none. */

type ValueOf<T> = T[keyof T]

export const CHART_TYPE = {
  BAR: 'bar',
  LINE: 'line',
  AREA: 'area',
  PIE: 'pie',
  SCATTER: 'scatter',
  HYBRID: 'hybrid',
} as const
export type ChartType = ValueOf<typeof CHART_TYPE>

/**
 * Whether the cells of a series lie in a row or a column of the chart's data. `COL` is also what upright bars store; those that
 * lie store "bar", which isn't here.
 */
export const DIRECTION = { ROW: 'row', COL: 'col' } as const

/** How the bars run: "col" upwards, "bar" sideways. */
export type BarDirection = 'col' | 'bar'

export const GROUPING = {
  STANDARD: 'standard',
  STACKED: 'stacked',
  PERCENT: 'percentStacked',
} as const
export type Grouping = ValueOf<typeof GROUPING>

export const ORIENTATION = { SEQUENCE: 'minMax', REVERSE: 'maxMin' } as const
export type Orientation = ValueOf<typeof ORIENTATION>

export const MARKER_SYMBOL = {
  CIRCLE: 'circle',
  DIAMOND: 'diamond',
  TRIANGLE: 'triangle',
  SQUARE: 'square',
  PLUS: 'plus',
  CROSS: 'x',
  STAR: 'star',
  DASH: 'dash',
  NONE: 'none',
} as const
export type MarkerSymbol = ValueOf<typeof MARKER_SYMBOL>

export const LEGEND_POSITION = { TOP: 't', LEFT: 'l', RIGHT: 'r', BOTTOM: 'b' } as const
export type LegendPosition = ValueOf<typeof LEGEND_POSITION>

export const LABEL_POSITION = {
  TOP: 't',
  LEFT: 'l',
  RIGHT: 'r',
  BOTTOM: 'b',
  INSIDE_BASE: 'inBase',
  INSIDE_END: 'inEnd',
  INSIDE_CENTER: 'inCenter',
  /** Of slices: inside those that are wide enough, beside the others. */
  BEST_FIT: 'bestFit',
} as const
export type LabelPosition = ValueOf<typeof LABEL_POSITION>

export const LINE_DASH = { SOLID: 'solid', DASH: 'dash', DOT: 'dot', DASH_DOT: 'dashDot' } as const
export type LineDash = ValueOf<typeof LINE_DASH>

/** What a line does where a value is missing: drop to zero, break off, or run on to the next. */
export const BLANK_AS = { ZERO: 'zero', GAP: 'gap', SPAN: 'span' } as const
export type BlankAs = ValueOf<typeof BLANK_AS>

export const DEFAULT = {
  TYPE: CHART_TYPE.BAR,
  BAR_DIR: DIRECTION.COL,
  GROUPING: GROUPING.STANDARD,
  /** For apps: nothing here reads it. */
  DATA_DIR: DIRECTION.ROW,
  ORIENTATION: ORIENTATION.SEQUENCE,
  MARKER_SYMBOL: MARKER_SYMBOL.CIRCLE,
  LEGEND_POSITION: LEGEND_POSITION.RIGHT,
  LABEL_POSITION: LABEL_POSITION.TOP,
  LINE_DASH: LINE_DASH.SOLID,
  BLANK_AS: BLANK_AS.GAP,
  BACKGROUND: '#FFFFFF',
  GRID_COLOR: '#CCCCCC',
  LINE_COLOR: '#868686',
} as const
