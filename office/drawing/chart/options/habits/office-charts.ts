import { type IconSize, legendStyle } from '../legend-size.ts'
import { getLineIcon, getRoundLineIcon, lineIcons } from '../marker.ts'
import type { ChartHabits } from './chart-habits.ts'
import { OfficeAxisLayout } from './office-axis-layout.ts'
import { createOfficeFrame, titleLine } from './office-frame.ts'

/** px of a line that stands for a series */
const lineWidth = 24

/** Side of the square that stands for a filled series, as a share of the text's size. */
const squareShare = 0.55
/** px; in smaller squares a border would leave too little of the colour */
const leastSquare = 5

/** Charts of office files, which are drawn as office programs do. */
export const officeCharts: ChartHabits = {
  createFrame: createOfficeFrame,
  AxisLayout: OfficeAxisLayout,
  titleLine,
  legend: {
    lineIcon: getLineIcon,
    roundLineIcon: getRoundLineIcon,
    measureIcons,
    keepsToEdge: true,
    keepsLooks: true,
  },
  // An edge would cover the marks of points, and stand out where a text is wider than its bar.
  innerEdge: 0,
  middlePlace: 'inside',
  fillsGaps: true,
  labelsGaps: false,
  laysLines: true,
  joinsPoints: true,
  turnsValues: true,
  keepsLogBase: true,
  lineJoin: 'round',
}

function measureIcons(icons: readonly string[], fontSize: number): IconSize {
  const { iconSize } = legendStyle
  const usual = { width: iconSize, height: iconSize }
  if (icons.length === 0) return usual
  const side = Math.max(leastSquare, Math.round(fontSize * squareShare))
  if (icons.every(icon => icon === 'rect')) {
    return fontSize > 0 ? { width: side, height: side } : usual
  }
  // Among lines, filled series keep their squares.
  return icons.every(icon => icon === 'rect' || lineIcons.has(icon))
    ? { ...usual, width: lineWidth, square: Math.min(side, iconSize) }
    : usual
}
