import type { Drawing, DrawingPart } from '../drawing.ts'

/**
 * A drawing in lines, each path a part of its own. With its middle a quarter beside a whole unit, a
 * line of this width has one crisp edge on any screen; outlines turn that edge outwards.
 */
/* @__NO_SIDE_EFFECTS__ */
export function lines(...paths: readonly string[]): Drawing {
  return { grid: 16, parts: paths.map(line) }
}

/* @__NO_SIDE_EFFECTS__ */
export function line(path: string): DrawingPart {
  return { path, line: 1.5 }
}

/** The same shapes in one colour that doesn't follow the text. */
/* @__NO_SIDE_EFFECTS__ */
export function tinted({ parts, ...drawing }: Drawing, color: string): Drawing {
  const paint = (part: string | DrawingPart) =>
    typeof part === 'string' ? { path: part, color } : { ...part, color }
  return { ...drawing, parts: parts.map(paint) }
}
