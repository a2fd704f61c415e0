/*
 * Builds the signs for states and messages, mostly a white sign on a coloured ground. `small` and
 * `large` put the two together on grids of 16 and 24; the constants below them only choose colour,
 * sign and ground. The colours are custom properties of the theme, which `pictureOf` turns into
 * values when it first paints a drawing. The outlined signs name no colour and so can follow that
 * of the text.
 */
import type { Drawing, DrawingPart } from '../drawing.ts'

const round16 = 'M8 1a7 7 0 1 0 0 14A7 7 0 1 0 8 1'
const round24 = 'M12 2a10 10 0 1 0 0 20 10 10 0 1 0 0-20'
const triangle16 = 'M7.1 1.75a1 1 0 0 1 1.8 0l6 11a1 1 0 0 1-.9 1.5H2a1 1 0 0 1-.9-1.5Z'
const triangle24 =
  'M10.7 3.2a1.5 1.5 0 0 1 2.6 0l8.7 15.5a1.5 1.5 0 0 1-1.3 2.3H3.3A1.5 1.5 0 0 1 2 18.7Z'

/**
 * Without `line` the path would be filled, and an open sign such as a tick would become a blot.
 */
const white = (path: string, line: number): DrawingPart => ({ path, line, color: '#fff' })

/** A white sign on a coloured ground, for a line of text. */
/* @__NO_SIDE_EFFECTS__ */
function small(color: string, sign: string, ground = round16): Drawing {
  // The ground has to come first: SVG paints in order, and it would cover the sign.
  return { grid: 16, parts: [{ path: ground, color }, white(sign, 1.5)] }
}

/** A white sign on a coloured ground, for a message of some lines. */
/* @__NO_SIDE_EFFECTS__ */
function large(color: string, sign: string, ground = round24): Drawing {
  return { grid: 24, parts: [{ path: ground, color }, white(sign, 2)] }
}

/**
 * Keep to the bare form `var(--name)`. `resolveColor` matches nothing else, so a `var()` with a
 * fallback would go into the data URL unresolved, where the page's properties can't be seen.
 */
const accent = 'var(--kit-accent)'
const success = 'var(--kit-success)'
const warning = 'var(--kit-warning)'
const danger = 'var(--kit-danger)'

export const smallNormal = small(success, 'M5 8.25l2.25 2.25L11 6')
/**
 * A line of length .01 is a dot: its round caps make it as wide as the stroke, here 1.5. With flat
 * caps it would all but vanish.
 */
export const smallInfo = small(accent, 'M8 7.75v3.5M8 4.75v.01')
export const smallProcessing = small(accent, 'M4.75 8v.01M8 8v.01M11.25 8v.01')
/**
 * The sign starts at 6, lower than the 4.75 of `smallError`, because the triangle is narrow at its
 * top.
 */
export const smallWarning = small(warning, 'M8 6v3.25M8 11.75v.01', triangle16)
export const smallError = small(danger, 'M8 4.75v3.5M8 11.25v.01')
export const smallTick = small(accent, 'M5 8.25l2.25 2.25L11 6')

export const largeNormal = large(success, 'M8 12.5l3 3L16.5 9')
export const largeInfo = large(accent, 'M12 11.5V17M12 7.5v.01')
export const largeProcessing = large(accent, 'M7 12v.01M12 12v.01M17 12v.01')
export const largeWarning = large(warning, 'M12 9v5M12 17.5v.01', triangle24)
export const largeError = large(danger, 'M12 7v5.5M12 16.5v.01')
export const largeIdea = large(
  success,
  'M10 15.5c0-1.5-2-2.3-2-4.75a4 4 0 0 1 8 0c0 2.45-2 3.25-2 4.75ZM11 18.5h2',
)

const infoOutline = 'M8 2.75a5.25 5.25 0 1 0 0 10.5 5.25 5.25 0 1 0 0-10.5M8 7.75v2.75M8 5.5v.01'
const infoOutlineSmall = 'M8 3.75a4.25 4.25 0 1 0 0 8.5 4.25 4.25 0 1 0 0-8.5M8 8v1.75M8 6.25v.01'

/**
 * Ring and letter share one path, as both are stroked alike. Having no colour, the drawing becomes
 * a mask when it is painted as a background.
 */
export const tip: Drawing = { grid: 16, parts: [{ path: infoOutline, line: 1.5 }] }
export const tipSmall: Drawing = { grid: 16, parts: [{ path: infoOutlineSmall, line: 1.25 }] }
export const help: Drawing = {
  grid: 16,
  parts: [{ path: 'M5.5 5.75a2.5 2.5 0 1 1 3.7 2.2C8.4 8.4 8 8.8 8 9.75M8 12.5v.01', line: 1.5 }],
}

/** The word "beta" on a label */
export const betaLabel: Drawing = {
  grid: 16,
  width: 32,
  parts: [
    {
      path: 'M4 1h24a3 3 0 0 1 3 3v8a3 3 0 0 1-3 3H4a3 3 0 0 1-3-3V4a3 3 0 0 1 3-3Z',
      color: accent,
    },
    white(
      'M5.5 8H8a1.75 1.75 0 0 1 0 3.5H5.5v-7h2.25a1.75 1.75 0 0 1 0 3.5M15 4.5h-3v7h3M12 8h2.5M17 4.5h4M19 4.5v7M22.5 11.5l2.25-7h.5l2.25 7M23.3 9.5h3.4',
      1,
    ),
  ],
}
