/** Single quotes only go where they enclose the name, as it may have an apostrophe. */
export function unquoteFontName(name: string): string {
  return name
    .trim()
    .replaceAll('"', '')
    .replace(/^'(.*)'$/s, '$1')
}

/** The names of a font-family value; at most `limit` of its pieces are read. */
export function splitFontFamilies(families: string, limit?: number): string[] {
  return families.split(',', limit).map(unquoteFontName).filter(Boolean)
}

export function firstFontFamily(families: string): string {
  return splitFontFamilies(families)[0] ?? ''
}
