/*
 * Checks the stops below and above a ratio, with listed steps and with a fixed distance.
 */
import { describe, expect, it } from 'vitest'
import { nextHigherRatio, nextLowerRatio, paperZoomConfig } from './zoom-steps.ts'

describe('zooming by steps', () => {
  // From 1.24 a higher stop must reach about 1.24 × 1.05 = 1.302, so 1.25 is skipped for 1.5.
  it.each([
    [1, 0.75, 1.25],
    [1.1875, 1, 1.25],
    [0.1 + 0.15, 0.1, 0.5],
    [1.24, 1, 1.5],
    [1.01, 0.75, 1.25],
    [8, 6, 8],
    [0.001, 0.001, 0.005],
  ])('from %f goes down to %f and up to %f', (ratio, lower, higher) => {
    expect(nextLowerRatio(ratio, paperZoomConfig)).toBe(lower)
    expect(nextHigherRatio(ratio, paperZoomConfig)).toBe(higher)
  })

  it('keeps to multiples of a fixed step', () => {
    const config = { minRatio: 0.5, maxRatio: 2, defaultRatio: 1, zoomStep: 0.5 }
    expect(nextLowerRatio(1.2, config)).toBe(1)
    expect(nextLowerRatio(1, config)).toBe(0.5)
    expect(nextHigherRatio(1, config)).toBe(1.5)
    // 2.1 rounds up to 2.5, which is clamped to 2.
    expect(nextHigherRatio(2, config)).toBe(2)
  })
})
