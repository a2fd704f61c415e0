/*
 * Bundles the choices for charts made here into one ChartHabits object: how the frame is built,
 * which class lays out the axes, what the legend's icons look like and a set of fixed switches.
 */
import { getFontHeight } from '../../plot-style.ts'
import { letterEdge } from '../filling.ts'
import { legendStyle } from '../legend-size.ts'
import { getMarkerIcon } from '../marker.ts'
import type { ChartHabits } from './chart-habits.ts'
import { OwnAxisLayout } from './own-axis-layout.ts'
import { createOwnFrame } from './own-frame.ts'

/** Charts that people make here. */
export const ownCharts: ChartHabits = {
  createFrame: createOwnFrame,
  AxisLayout: OwnAxisLayout,
  titleLine: getFontHeight(1),
  legend: {
    lineIcon: getMarkerIcon,
    roundLineIcon: getMarkerIcon,
    // Both sides are one constant, so whatever is passed in has no effect.
    measureIcons: () => ({ width: legendStyle.iconSize, height: legendStyle.iconSize }),
    keepsToEdge: false,
    keepsLooks: false,
  },
  innerEdge: letterEdge,
  middlePlace: 'top',
  fillsGaps: false,
  labelsGaps: true,
  laysLines: false,
  joinsPoints: false,
  turnsValues: false,
  keepsLogBase: false,
}
