import { fullTurn } from '../box.ts'

/*
 * Gradients as binary office files and VML drawings describe them.
 */

/**
 * The direction of a gradient, clockwise from the right. The files count `angle` against the clock from the top, mostly as
 * negative numbers; from 0 on, the colours run the other way.
 */
export const gradientDegrees = (angle: number): number =>
  fullTurn(270 - angle + (angle >= 0 ? 180 : 0))

/**
 * The colours run to the focus and from there back again: with 0.5, the last colour lies in the middle and the first at
 * both ends. With a negative focus they run in reverse first.
 */
export function withFocus<Stop extends { readonly at: number }>(
  stops: readonly Stop[],
  focus: number,
): readonly Stop[] {
  const mirrored = stops.map(stop => ({ ...stop, at: 1 - stop.at })).reverse()
  const [there, back] = focus < 0 ? [mirrored, stops] : [stops, mirrored]
  const share = Math.min(1, Math.abs(focus))
  return [
    ...(share > 0 ? there.map(stop => ({ ...stop, at: stop.at * share })) : []),
    ...(share < 1 ? back.map(stop => ({ ...stop, at: share + stop.at * (1 - share) })) : []),
  ]
}
