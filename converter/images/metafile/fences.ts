import { fontKey } from '#common/fonts/font-table.ts'

/** How a sign of the font "Fences" looks elsewhere. Lengths are in sizes of that font. */
export interface Fence {
  /** in a usual font of this size */
  readonly sign?: string
  readonly size: number
  /** a piece of a taller bracket, which goes on in the next one: a line from its baseline up */
  readonly path?: string
}

/** Old equations use letters for brackets: five for each, from the lowest to the highest. */
const brackets = [
  ['abcde', '('],
  ['fghij', ')'],
  ['klmno', '['],
  ['pqrst', ']'],
] as const
const sizes = [0.5, 0.64, 0.78, 0.9, 1]

const fences: ReadonlyMap<string, Fence> = new Map([
  ...brackets.flatMap(([letters, sign]) =>
    Array.from(letters, (letter, at): [string, Fence] => [letter, { sign, size: sizes[at]! }]),
  ),
  ['z', { sign: '∫', size: 0.6 }],
  ...[
    ['L', 'M.17-.47H.05V.02'],
    ['M', 'M.05-.48V.02'],
    ['N', 'M.05-.48V-.01H.17'],
    ['O', 'M.03-.47H.15V.02'],
    ['P', 'M.15-.48V.02'],
    ['Q', 'M.15-.48V-.01H.03'],
  ].map(([letter, path]): [string, Fence] => [letter!, { path, size: 1 }]),
])

export function findFence(font: string, text: string): Fence | undefined {
  return fontKey(font) === 'fences' ? fences.get(text) : undefined
}
