import type { Sides } from './figure.ts'

const turns: ReadonlyMap<string, number> = new Map([
  ['vert', 90],
  ['mongolianVert', 90],
  ['vert270', 270],
])

/** The degrees, clockwise, by which a body of text is turned within its shape (`vert`). */
export function textTurnOf(vert: string | undefined): number {
  return turns.get(vert ?? '') ?? 0
}

/** Insets are given for the sides of the shape; a turned text has others at its left and right. */
export function turnedInsets({ left, top, right, bottom }: Sides, turn: number): Sides {
  if (turn === 90) return { left: top, top: right, right: bottom, bottom: left }
  if (turn === 270) return { left: bottom, top: left, right: top, bottom: right }
  return turn === 180
    ? { left: right, top: bottom, right: left, bottom: top }
    : { left, top, right, bottom }
}
