/*
 * Holds signs as path data, from ticks and crosses to filters and eyes. Signs that consist of
 * strokes of the usual width go through `lines`; where a fill, a colour or another width is
 * needed, the drawing is written out. In such a drawing a bare string is a filled path, and later
 * parts lie on top of earlier ones.
 */
import type { Drawing } from '../drawing.ts'
import { line, lines } from './lines.ts'

export const tick = lines('M3 8.5l3.25 3.25L13 4.75')
export const close = lines('M4 4l8 8M12 4l-8 8')
export const closeSmall = lines('M5.25 5.25l5.5 5.5M10.75 5.25l-5.5 5.5')
/**
 * At 7.75 the line reaches from 7 to 8.5, so one edge is on the grid; at 8 it would reach from
 * 7.25 to 8.75 and neither would be. `minus` has the same horizontal line, so the two can be
 * swapped without a shift.
 */
export const plus = lines('M7.75 3v9.5M3 7.75h9.5')
export const minus = lines('M3 7.75h9.5')
export const plusSmall = lines('M7.75 4.25v7M4.25 7.75h7')
export const minusSmall = lines('M4.25 7.75h7')
/**
 * Written out because `lines` would make it 1.5 wide.
 */
export const slash: Drawing = { grid: 16, parts: [{ path: 'M9.75 3.5l-3.5 9', line: 1 }] }
export const hamburger = lines('M2.75 3.75h10.5M2.75 7.75h10.5M2.75 11.75h10.5')

/**
 * Each dot is two half circles, because an SVG arc that ends where it starts draws nothing.
 */
export const more: Drawing = {
  grid: 16,
  parts: [
    'M3 6.5a1.5 1.5 0 1 0 0 3 1.5 1.5 0 1 0 0-3M8 6.5a1.5 1.5 0 1 0 0 3 1.5 1.5 0 1 0 0-3M13 6.5a1.5 1.5 0 1 0 0 3 1.5 1.5 0 1 0 0-3',
  ],
}
export const moreUpright: Drawing = {
  grid: 16,
  parts: [
    'M8 1.5a1.5 1.5 0 1 0 0 3 1.5 1.5 0 1 0 0-3M8 6.5a1.5 1.5 0 1 0 0 3 1.5 1.5 0 1 0 0-3M8 11.5a1.5 1.5 0 1 0 0 3 1.5 1.5 0 1 0 0-3',
  ],
}
/**
 * Half as wide as it is high: the box is 12 by 24, so the dots are centred at x = 6.
 */
export const moreNarrow: Drawing = {
  grid: 24,
  width: 12,
  parts: [
    'M6 5.5a1.5 1.5 0 1 0 0 3 1.5 1.5 0 1 0 0-3M6 10.5a1.5 1.5 0 1 0 0 3 1.5 1.5 0 1 0 0-3M6 15.5a1.5 1.5 0 1 0 0 3 1.5 1.5 0 1 0 0-3',
  ],
}
export const grip: Drawing = {
  grid: 16,
  parts: ['M5 3h2v2H5ZM9 3h2v2H9ZM5 7h2v2H5ZM9 7h2v2H9ZM5 11h2v2H5ZM9 11h2v2H9Z'],
}
export const gripLarge: Drawing = {
  grid: 24,
  parts: ['M8 4h3v3H8ZM13 4h3v3h-3ZM8 10h3v3H8ZM13 10h3v3h-3ZM8 16h3v3H8ZM13 16h3v3h-3Z'],
}

const lens = 'M7 2.75a4.25 4.25 0 1 0 0 8.5 4.25 4.25 0 1 0 0-8.5'
const funnel = 'M2.75 3.25h10.5L9.5 8v4.25l-3 1.25V8Z'
/** A small triangle in the corner of a sign: there are further options. */
const withMore = 'M11 12h5l-2.5 3Z'

export const search = lines(lens, 'M10.25 10.25l3 3')
/**
 * The glass is smaller than in `search` and moved to the left, which leaves the corner from 11 to
 * 16 to the filled triangle.
 */
export const advancedSearch: Drawing = {
  grid: 16,
  parts: [line('M6 2.75a3.75 3.75 0 1 0 0 7.5 3.75 3.75 0 1 0 0-7.5M8.75 9.25l2 2'), withMore],
}
export const filter = lines(funnel)
export const advancedFilter: Drawing = {
  grid: 16,
  parts: [line('M1.75 2.75h9.5L8 7v4l-3 1.5V7Z'), withMore],
}
/**
 * The rails stop short of the knobs, since nothing would hide them inside the rings: the upper one
 * pauses from 6.75 to 11.25, around a ring from 7.25 to 10.75.
 */
export const adjust = lines(
  'M2.75 4.75h4M11.25 4.75h2M9 3a1.75 1.75 0 1 0 0 3.5A1.75 1.75 0 1 0 9 3',
  'M2.75 11.25h2M9.25 11.25h4M7 9.5A1.75 1.75 0 1 0 7 13a1.75 1.75 0 1 0 0-3.5',
)

/**
 * The white cross counts as a colour, so as a background this is a plain picture, not a mask: the
 * disc takes `--kit-text-soft` instead of the text's colour.
 */
export const clear: Drawing = {
  grid: 16,
  parts: [
    'M8 2a6 6 0 1 0 0 12A6 6 0 1 0 8 2',
    { path: 'M6 6l4 4M10 6l-4 4', line: 1.25, color: '#fff' },
  ],
}

const pupil = 'M8 6a2 2 0 1 0 0 4 2 2 0 1 0 0-4'

export const eye = lines(
  'M1.5 8C3 5.2 5.3 3.75 8 3.75S13 5.2 14.5 8c-1.5 2.8-3.8 4.25-6.5 4.25S3 10.8 1.5 8Z',
  pupil,
)
/** The outline has gaps on both sides of the slash: at small sizes they would run together. */
export const eyeSlash = lines(
  'M3.9 4.9C2.95 5.65 2.15 6.7 1.5 8c1.5 2.8 3.8 4.25 6.5 4.25.95 0 1.85-.18 2.68-.54',
  'M6.1 3.98A6.9 6.9 0 0 1 8 3.75c2.7 0 5 1.45 6.5 4.25a9.4 9.4 0 0 1-1.5 2.1',
  'M2.75 2.75l10.5 10.5',
)
