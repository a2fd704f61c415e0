/*
 * Defines arrows, chevrons and related signs as constant drawings: open strokes go through
 * `lines`, while the two triangles are written out as filled shapes. Opposite directions mirror
 * each other, so a change to one belongs in its counterpart too.
 */
import type { Drawing } from '../drawing.ts'
import { lines } from './lines.ts'

export const chevronUp = lines('M4 10l4-4 4 4')
export const chevronDown = lines('M4 6l4 4 4-4')
export const chevronLeft = lines('M10 4L6 8l4 4')
export const chevronRight = lines('M6 4l4 4-4 4')
export const chevronLeftDouble = lines('M7.5 4l-4 4 4 4M12.5 4l-4 4 4 4')
export const chevronRightDouble = lines('M8.5 4l4 4-4 4M3.5 4l4 4-4 4')
export const chevronFirst = lines('M12 4L8 8l4 4M4.25 4v8')
export const chevronLast = lines('M4 4l4 4-4 4M11.75 4v8')

/** For number fields, whose two buttons stand one above the other */
export const stepUp = lines('M5.25 9.5L8 6.75l2.75 2.75')
export const stepDown = lines('M5.25 6.5L8 9.25l2.75-2.75')

export const triangleDown: Drawing = {
  grid: 16,
  parts: ['M4.6 6h6.8a.6.6 0 0 1 .45 1l-3.4 3.8a.6.6 0 0 1-.9 0L4.15 7a.6.6 0 0 1 .45-1Z'],
}
/**
 * `triangleDown` with x and y swapped. The swap reverses the direction of turning, so the sweep
 * flag of the arcs goes from 1 to 0.
 */
export const triangleRight: Drawing = {
  grid: 16,
  parts: ['M6 4.6v6.8a.6.6 0 0 0 1 .45l3.8-3.4a.6.6 0 0 0 0-.9L7 4.15a.6.6 0 0 0-1 .45Z'],
}

export const arrowUp = lines('M7.75 13V3.5M4 7.25L7.75 3.5l3.75 3.75')
export const arrowDown = lines('M7.75 3v9.5M4 8.75l3.75 3.75 3.75-3.75')
export const arrowsUpDown = lines(
  'M4.75 13V3.5M2 6.25L4.75 3.5 7.5 6.25M11.25 3v9.5M8.5 9.75l2.75 2.75L14 9.75',
)
export const arrowBack = lines('M6 3L2.75 6.25 6 9.5M3 6.25h6.75a3.5 3.5 0 0 1 0 7H6')
/**
 * The arc runs clockwise around (8, 8) with radius 5.25, from the right edge to (11.55, 4.14),
 * which leaves a gap for the arrowhead.
 */
export const refresh = lines('M13.25 8a5.25 5.25 0 1 1-1.7-3.86L13.25 5.5M13.25 2v3.5h-3.5')
export const undo = lines('M2.75 8a5.25 5.25 0 1 0 1.7-3.86L2.75 5.5M2.75 2v3.5h3.5')

export const fullScreen = lines('M2.75 6V2.75H6M10 2.75h3.25V6M13.25 10v3.25H10M6 13.25H2.75V10')
export const leaveFullScreen = lines('M6.25 3v3.25H3M13 6.25H9.75V3M9.75 13V9.75H13M3 9.75h3.25V13')
