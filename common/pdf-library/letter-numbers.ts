const orderings: Readonly<Record<string, string>> = {
  CNS: 'CNS1',
  GB: 'GB1',
  JIS: 'Japan1',
  KS: 'Korea1',
}

/**
 * Which order of letters a map gives their numbers of, such as "UniGB-UCS2-H". Some programs name one for mainland
 * China with fonts for Taiwan, whose numbers mean others.
 */
export function orderingOf(map: string | undefined, ofFont: string): string {
  return orderings[/^Uni([A-Z]+)/.exec(map ?? '')?.[1] ?? ''] ?? ofFont
}
