/** Reads how many equal neighbours an element stands for, or how many cells it spans: 1 where it doesn't say. */
export function readCount(text: string | undefined, most: number): number {
  return Math.max(0, Math.min(Math.trunc(Number(text ?? 1)) || 1, most))
}
