/** How bright an eye sees a colour, on the scale of its channels. Eyes see green best, and blue least. */
export function seenBrightness(red: number, green: number, blue: number): number {
  return (299 * red + 587 * green + 114 * blue) / 1000
}
