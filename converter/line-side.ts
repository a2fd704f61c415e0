const otherSide: ReadonlyMap<string | undefined, string> = new Map([
  ['left', 'right'],
  ['right', 'left'],
])

/**
 * How modern files name the side at which a paragraph is aligned: for them, "left" is where lines begin, which is at the
 * right for a paragraph that runs from right to left (`runsLeft`).
 */
export function lineSide(align: string | undefined, runsLeft = false): string | undefined {
  return (runsLeft && otherSide.get(align)) || align
}
