/** `min` where the limits cross. */
export function clampValue(value: number, min: number, max: number): number {
  return Math.max(min, Math.min(max, value))
}
