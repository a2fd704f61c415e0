/** Two decimals are far below what the eye sees and keep the JSON short. */
export function round(value: number): number {
  // never -0
  return Math.round(value * 100) / 100 || 0
}

/** For drawings in texts, whose parts add up: nobody sees more, and files hold thousands of numbers. */
export function toThousandths(value: number): number {
  return Math.round(value * 1000) / 1000 || 0
}
