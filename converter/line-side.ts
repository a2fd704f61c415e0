const otherSide: ReadonlyMap<string | undefined, string> = new Map([
  ['left', 'right'],
  ['right', 'left'],
])

/**
 * How modern files name the side at which a paragraph is lined up: for them, "left" is where lines begin, also where that
 * is at the right.
 */
export function lineSide(align: string | undefined, runsLeft = false): string | undefined {
  return (runsLeft && otherSide.get(align)) || align
}
