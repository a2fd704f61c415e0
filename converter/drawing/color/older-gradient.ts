import { fullTurn } from '../box.ts'
// How the binary files and the first XML drawings of office programs tell of gradients.

/** Clockwise from the right, for an angle as they have it. */
export function gradientDegrees(angle: number): number {
  // Angles are negative: with 0 and more the colours run the other way.
  const degrees = 270 - angle + (angle >= 0 ? 180 : 0)
  return fullTurn(degrees)
}

/** The colours run to the focus and from there back again; a negative one begins with the last of them. */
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
