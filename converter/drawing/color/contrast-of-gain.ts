/**
 * Older drawings say by how much differences between a picture's colours grow: 1 changes nothing. Modern ones have the
 * contrast for it, from -1 (all grey) over 0 to 1 (black and white).
 */
export function contrastOfGain(gain: number): number {
  return gain <= 1 ? gain - 1 : 1 - 1 / gain
}
