/** Collections by the name that the maps of their letters have for them */
const orderings: Readonly<Record<string, string>> = {
  CNS: 'CNS1',
  GB: 'GB1',
  JIS: 'Japan1',
  KS: 'Korea1',
}

/**
 * Fonts for Chinese, Japanese and Korean number their letters as a collection does, such as "GB1" for mainland China. Such a
 * font names its collection (`ofFont`) and the map from codes to numbers, such as "UniGB-UCS2-H". Where the two disagree, as
 * in files with fonts for Taiwan and that map, the numbers are those of the map's collection, which this gives. The PDF
 * library asks for it to know which letters a text has (`tools/pdf-text-changes.mjs`).
 */
export function orderingOf(map: string | undefined, ofFont: string): string {
  return orderings[/^Uni([A-Z]+)/.exec(map ?? '')?.[1] ?? ''] ?? ofFont
}
