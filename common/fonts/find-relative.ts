import { hasLatin, isLoaded, localSource, measureFirst, type StandIn } from './device-fonts.ts'

/** What makers add to a font's name for each of its cuts, the usual word first */
export const cutNames = [
  ['', ' Regular'],
  [' Bold'],
  [' Italic', ' Oblique'],
  [' Bold Italic', ' Bold Oblique'],
]

/** A font of the same family, or its successor */
interface Relative extends StandIn {
  /** False for one that is made for another script and leaves Latin letters to others. Its widths are theirs, then. */
  readonly hasLatin: boolean
}

/** Like `findStandIn`, among the fonts with these names. */
export function findRelative(names: readonly string[], at: number): Relative | undefined {
  const sources = names.flatMap(name => cutNames[at]!.map(cut => name + cut))
  // Mostly there is none. To look for all of them at once takes as long as for one.
  const isAnyThere = isLoaded(new FontFace('Any', sources.map(localSource).join()))
  const found = isAnyThere && measureFirst(sources)
  return found ? { ...found, hasLatin: hasLatin(found.source) } : undefined
}
