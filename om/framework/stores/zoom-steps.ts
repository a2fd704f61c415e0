/** Ascending ratios to stop at, or the distance between two stops. */
export type ZoomStep = readonly number[] | number

export interface ZoomConfig {
  readonly minRatio: number
  readonly maxRatio: number
  readonly defaultRatio: number
  readonly zoomStep: ZoomStep
}

const paperSteps = [
  0.001, 0.005, 0.01, 0.05, 0.1, 0.25, 0.5, 0.75, 1, 1.25, 1.5, 2, 3, 4, 6, 8,
] as const

export const paperZoomConfig: ZoomConfig = {
  minRatio: 0.001,
  maxRatio: 8,
  defaultRatio: 1,
  zoomStep: paperSteps,
}

/** Ratios closer than this look the same, and differ only by the rounding of their arithmetic. */
const tolerance = 1e-6

export function isSameRatio(a: number, b: number): boolean {
  return Math.abs(a - b) < tolerance
}

export function clampRatio(ratio: number, { minRatio, maxRatio }: ZoomConfig): number {
  return Math.min(Math.max(ratio, minRatio), maxRatio)
}

/** A stop nearer than this share of the ratio is skipped: people would see no difference. */
const leastChange = 0.05

/** The next stop below the ratio. */
export function nextLowerRatio(ratio: number, config: ZoomConfig): number {
  const { zoomStep, minRatio } = config
  const limit = ratio * (1 - leastChange) + tolerance
  const next =
    typeof zoomStep === 'number'
      ? Math.floor(limit / zoomStep) * zoomStep
      : (zoomStep.findLast(step => step <= limit) ?? minRatio)
  return clampRatio(next, config)
}

/** The next stop above the ratio. */
export function nextHigherRatio(ratio: number, config: ZoomConfig): number {
  const { zoomStep, maxRatio } = config
  const limit = ratio * (1 + leastChange) - tolerance
  const next =
    typeof zoomStep === 'number'
      ? Math.ceil(limit / zoomStep) * zoomStep
      : (zoomStep.find(step => step >= limit) ?? maxRatio)
  return clampRatio(next, config)
}
