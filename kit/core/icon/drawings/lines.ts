import type { Drawing, DrawingPart } from '../drawing.ts'

/**
 * A drawing in lines, each path a part of its own. They are 1.5 units wide: centred at 2.75, a line
 * reaches from 2 to 3.5, so that one of its edges is crisp. In outlines that is the outer edge.
 */
/* @__NO_SIDE_EFFECTS__ */
export function lines(...paths: readonly string[]): Drawing {
  return { grid: 16, parts: paths.map(line) }
}

/* @__NO_SIDE_EFFECTS__ */
export function line(path: string): DrawingPart {
  return { path, line: 1.5 }
}
