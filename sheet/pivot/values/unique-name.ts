/** The first name that nothing has yet, in any case of its letters. `makeName` counts from 0. */
export function uniqueCaseInsensitiveName(
  existingNames: readonly string[],
  makeName: (attempt: number) => string,
): string | null {
  const taken = new Set(existingNames.map(name => name.toLowerCase()))
  // One attempt more than there are names finds a free one, unless they repeat themselves.
  for (let attempt = 0; attempt <= taken.size; attempt++) {
    const name = makeName(attempt)
    if (!taken.has(name.toLowerCase())) return name
  }
  return null
}
