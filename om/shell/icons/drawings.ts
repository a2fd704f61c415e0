/*
 * Holds the viewer's icons as SVG paths, each exported as a component of its own. The helper below
 * draws them as lines on a grid of 24 units, or 20 if asked; two icons call drawIcon directly
 * because they need other parts. An icon is found by name only once it is also entered in the
 * table of viewer-icon.tsx.
 */
import { drawIcon, type IconComponent } from '#kit/core/icon/drawing.ts'

/** Lines 2 wide between whole units have edges on whole pixels, at every density of the screen. */
const icon = (path: string, grid: 20 | 24 = 24): IconComponent =>
  drawIcon({ grid, parts: [{ path, line: 2 }] })

/**
 * From (15,5) by way of (8,12) to (15,19), an angle that points left. The next icon is its mirror
 * image: each x becomes 24 - x, so 15 turns into 9 and 8 into 16.
 */
export const vIconBtnIcnBack = icon('M15 5l-7 7 7 7')
export const vIconBtnIcnNext = icon('M9 5l7 7-7 7')
/**
 * Half as wide as the grid is high, so its view box is 12 by 24. Unlike the others it names a
 * colour of its own.
 */
export const vIconDpSubMenuArrow = drawIcon({
  grid: 24,
  width: 12,
  parts: [{ path: 'M4 8l4 4-4 4Z', color: '#000' }],
})
/**
 * The circle takes two half arcs, from (12,4) to (12,20) and back, since SVG leaves out an arc
 * that ends where it starts. The last line is only .01 long: the round line ends that ViewerIcon
 * sets make a dot of it.
 */
export const vIconIcnAlert = icon('M12 4a8 8 0 1 0 0 16 8 8 0 1 0 0-16M12 8v5M12 16v.01')
export const vIconIcnBackto = icon('M14 6l-6 6 6 6')
export const vIconIcnClose = icon('M6 6l12 12M18 6L6 18')
export const vIconIcnCursorArrow = icon('M5 5l5 14 3-6 6-3Z')
export const vIconIcnCursorHandTool = icon(
  'M8 13V6a2 2 0 0 1 4 0v5M12 11V5a2 2 0 0 1 4 0v6M16 11V7a2 2 0 0 1 4 0v7c0 4-2.5 6.5-6.5 6.5-3 0-4.7-1.2-6-3.5l-3-5a1.8 1.8 0 0 1 3-1.9L8 13',
)
export const vIconIcnDownload = icon('M12 4v11M7 11l5 5 5-5M5 20h14')
export const vIconIcnEdit = icon(
  'M4 20l1-4.5L15.8 4.7a2 2 0 0 1 2.8 0l.7.7a2 2 0 0 1 0 2.8L8.5 19ZM13.5 7l3.5 3.5',
)
/**
 * The only one on the grid of 20, with its circle around (10,10), so its own size is 20 as well.
 */
export const vIconIcnInfo = icon('M10 3a7 7 0 1 0 0 14 7 7 0 1 0 0-14M10 10v3M10 7v.01', 20)
export const vIconIcnLock = icon(
  'M7 11h10a2 2 0 0 1 2 2v5a2 2 0 0 1-2 2H7a2 2 0 0 1-2-2v-5a2 2 0 0 1 2-2M8 11V8a4 4 0 0 1 8 0v3M12 15v1',
)
/**
 * Three circles of radius 2 around (12,6), (12,12) and (12,18), passed as a bare path without a
 * line width.
 */
export const vIconIcnMore = drawIcon({
  grid: 24,
  parts: [
    'M12 4a2 2 0 1 0 0 4 2 2 0 1 0 0-4M12 10a2 2 0 1 0 0 4 2 2 0 1 0 0-4M12 16a2 2 0 1 0 0 4 2 2 0 1 0 0-4',
  ],
})
export const vIconIcnOpenInNewTab = icon(
  'M10 5H7a2 2 0 0 0-2 2v10a2 2 0 0 0 2 2h10a2 2 0 0 0 2-2v-3M14 4h6v6M20 4l-9 9',
)
export const vIconIcnPreview = icon(
  'M3 12c2-4 5-6 9-6s7 2 9 6c-2 4-5 6-9 6s-7-2-9-6M12 9.5a2.5 2.5 0 1 0 0 5 2.5 2.5 0 1 0 0-5',
)
export const vIconIcnPrint = icon(
  'M7 8V4h10v4M7 17H6a2 2 0 0 1-2-2v-5a2 2 0 0 1 2-2h12a2 2 0 0 1 2 2v5a2 2 0 0 1-2 2h-1M7 14h10v6H7Z',
)
export const vIconIcnRotateClockwise = icon(
  'M5 12h6a1 1 0 0 1 1 1v6a1 1 0 0 1-1 1H5a1 1 0 0 1-1-1v-6a1 1 0 0 1 1-1M8 5h4a6 6 0 0 1 6 6v3M15 12l3 3 3-3',
)
export const vIconIcnRotateCounterClockwise = icon(
  'M19 12h-6a1 1 0 0 0-1 1v6a1 1 0 0 0 1 1h6a1 1 0 0 0 1-1v-6a1 1 0 0 0-1-1M16 5h-4a6 6 0 0 0-6 6v3M9 12l-3 3-3-3',
)
export const vIconIcnSearch = icon('M11 4a7 7 0 1 0 0 14 7 7 0 1 0 0-14M16 16l4 4')
export const vIconIcnSearchClose = icon('M8 8l8 8M16 8l-8 8')
// Hosts know them this way round: the icon for the next match points up, that for the one before points down.
export const vIconIcnSearchNext = icon('M6 15l6-6 6 6')
export const vIconIcnSearchPrev = icon('M6 9l6 6 6-6')
export const vIconIcnShare = icon(
  'M9 5a3 3 0 1 0 0 6 3 3 0 1 0 0-6M3 20v-1a4 4 0 0 1 4-4h4a4 4 0 0 1 4 4v1M18 8v6M15 11h6',
)
export const vIconIcnSheetBack = icon('M14 7l-5 5 5 5')
export const vIconIcnSheetFirst = icon('M17 7l-5 5 5 5M7 7v10')
export const vIconIcnSheetLast = icon('M7 7l5 5-5 5M17 7v10')
export const vIconIcnSheetNext = icon('M10 7l5 5-5 5')
/**
 * The same as the lock but for the shackle, whose arc stops at (15.5,6) instead of coming down to
 * the body at x = 16.
 */
export const vIconIcnUnlock = icon(
  'M7 11h10a2 2 0 0 1 2 2v5a2 2 0 0 1-2 2H7a2 2 0 0 1-2-2v-5a2 2 0 0 1 2-2M8 11V8a4 4 0 0 1 7.5-2M12 15v1',
)
export const vIconIcnZoomin = icon('M12 4a8 8 0 1 0 0 16 8 8 0 1 0 0-16M8 12h8M12 8v8')
export const vIconIcnZoomout = icon('M12 4a8 8 0 1 0 0 16 8 8 0 1 0 0-16M8 12h8')
