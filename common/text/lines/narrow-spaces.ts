/** The share of its width that a space may lose */
const mostLost = 0.25
/**
 * Without the word, the line's spaces are stretched instead. They are narrowed for it only if each would otherwise grow by at
 * least so many times what it loses.
 */
const preference = 2

/** The spaces of a line that is to be as wide as its room, with the word that may join it. */
export interface SpacesBeforeWord {
  /** how many spaces there are between all words, the new one included: at least one */
  readonly count: number
  /** px that they take together */
  readonly width: number
  /** how many of them stand right before the new word */
  readonly last: number
  /** px that the line has free without the new word */
  readonly free: number
  /** px that the new word lacks */
  readonly lacking: number
}

/**
 * Newer word processors make a line's spaces narrower for a word that nearly fits. Gives the px that each of them loses;
 * undefined where the word goes to the next line.
 */
export function narrowSpaces(line: SpacesBeforeWord): number | undefined {
  const { count, width, last, free, lacking } = line
  const lost = lacking / count
  if (lost > (mostLost * width) / count) return undefined
  // Infinite where the line is a single word without the new one
  const stretched = free / Math.max(count - last, 0)
  return stretched >= preference * lost ? lost : undefined
}
