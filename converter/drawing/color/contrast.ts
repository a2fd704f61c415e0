/*
 * Modern files say how strong the contrast of a picture is, from -1 (all grey) over 0 (unchanged) to 1 (black and white).
 * Older ones have the gain instead: the factor by which the distance between two colours grows.
 */

export const contrastOfGain = (gain: number): number => (gain <= 1 ? gain - 1 : 1 - 1 / gain)

/** Bounded, as the full contrast would be an infinite gain. */
export const gainOfContrast = (contrast: number): number =>
  contrast < 0 ? 1 + contrast : 1 / Math.max(0.01, 1 - contrast)
