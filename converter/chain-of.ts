/** Real styles build on ten others at most. In a damaged file, each could build on all those before it. */
export const longestChain = 50

/** Something with all that it builds on, the nearest first. Damaged files have styles that build on each other in a ring. */
export function chainOf<T>(first: T | undefined, next: (one: T) => T | undefined): T[] {
  const chain: T[] = []
  for (let one = first; one !== undefined && chain.length < longestChain; one = next(one)) {
    if (chain.includes(one)) break
    chain.push(one)
  }
  return chain
}
