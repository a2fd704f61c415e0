/** Two decimals are far below what the eye sees and keep the JSON short. */
export function round(value: number): number {
  // never -0
  return Math.round(value * 100) / 100 || 0
}
