import type { EquationJson } from '../document-json.ts'
import { round } from '../round.ts'

/** The same part of an equation with letters of that share of their size. */
export function scaleEquation(equation: EquationJson, share: number): EquationJson {
  const { width, height, depth, lines, lineWidth, texts } = equation
  return {
    ...equation,
    width: round(width * share),
    // Whole px, as in `drawEquation`: the letters beside it stay on whole pixels, too.
    height: Math.ceil(height * share),
    depth: Math.ceil(depth * share),
    ...(lines && {
      lines: lines.replace(/-?[\d.]+/g, length => String(round(Number(length) * share))),
      lineWidth: round(Math.max(1, (lineWidth ?? 1) * share)),
    }),
    texts: texts.map(({ x, y, size, ...text }) => ({
      ...text,
      x: round(x * share),
      y: round(y * share),
      size: round(size * share),
    })),
  }
}
