/*
 * Builds the drawings of checkboxes and radio circles for a given state by laying coloured parts
 * over each other. Each part names its own colour, so none follows the text around the icon.
 */
import type { Drawing, DrawingPart } from '../drawing.ts'

const colors = {
  normal: 'var(--kit-accent)',
  hover: 'var(--kit-accent-hover)',
  error: 'var(--kit-danger)',
  disabled: 'var(--kit-border)',
}

/** The outlines of what isn't chosen */
const emptyColors = {
  ...colors,
  normal: 'var(--kit-border-strong)',
  hover: 'var(--kit-accent)',
}

/**
 * `emptyColors` spreads `colors`, so both tables have these keys and either can be indexed with a
 * state.
 */
type State = keyof typeof colors

const box = 'M4 1h8a3 3 0 0 1 3 3v8a3 3 0 0 1-3 3H4a3 3 0 0 1-3-3V4a3 3 0 0 1 3-3Z'
const boxOutline =
  'M4 1.5h8A2.5 2.5 0 0 1 14.5 4v8a2.5 2.5 0 0 1-2.5 2.5H4A2.5 2.5 0 0 1 1.5 12V4A2.5 2.5 0 0 1 4 1.5Z'
/**
 * Two half circles, because an arc that ends where it starts draws nothing.
 */
const circle = 'M8 1a7 7 0 1 0 0 14A7 7 0 1 0 8 1'
const circleOutline = 'M8 1.5a6.5 6.5 0 1 0 0 13 6.5 6.5 0 1 0 0-13'
const dot = 'M8 5a3 3 0 1 0 0 6 3 3 0 1 0 0-6'

/* @__NO_SIDE_EFFECTS__ */
function draw(...parts: readonly DrawingPart[]): Drawing {
  return { grid: 16, parts }
}

/* @__NO_SIDE_EFFECTS__ */
export function checkedBox(state: State): Drawing {
  return draw(
    { path: box, color: colors[state] },
    { path: 'M4.5 8.25L7 10.75l4.5-5', line: 1.75, color: '#fff' },
  )
}

/* @__NO_SIDE_EFFECTS__ */
export function partlyCheckedBox(state: State): Drawing {
  return draw({ path: box, color: colors[state] }, { path: 'M4 7h8v2H4Z', color: '#fff' })
}

/* @__NO_SIDE_EFFECTS__ */
export function emptyBox(state: State): Drawing {
  return draw(
    { path: box, color: 'var(--kit-surface)' },
    { path: boxOutline, line: 1, color: emptyColors[state] },
  )
}

/* @__NO_SIDE_EFFECTS__ */
export function selectedCircle(state: State): Drawing {
  return draw({ path: circle, color: colors[state] }, { path: dot, color: '#fff' })
}

/* @__NO_SIDE_EFFECTS__ */
export function emptyCircle(state: State): Drawing {
  // The outline's radius of 6.5 plus half its width reaches 7, the radius of the filled circle
  // beneath.
  return draw(
    { path: circle, color: 'var(--kit-surface)' },
    { path: circleOutline, line: 1, color: emptyColors[state] },
  )
}
