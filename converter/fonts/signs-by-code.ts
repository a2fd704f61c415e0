/** The first code, and the signs for those from there on: a blank where none is similar. */
export type SignRow = readonly [first: number, text: string]

/** The sign for each character. */
export const signsByCode = (rows: readonly SignRow[]): ReadonlyMap<string, string> =>
  new Map(
    rows.flatMap(([first, text]) =>
      Array.from(text, (sign, at) => [String.fromCharCode(first + at), sign] as const),
    ),
  )
