import { fontKey } from '#common/fonts/font-table.ts'

/**
 * How a sign looks that other fonts have in another size or not at all: mostly a bracket. Lengths are in sizes of its own
 * font.
 */
export interface Fence {
  /** in a usual font of this size */
  readonly sign?: string
  readonly size: number
  /** a piece of a taller bracket, which goes on in the next one: a line from its baseline up */
  readonly path?: string
  /** Its path is the edge of a surface, not a line. */
  readonly isFilled?: boolean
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

/** Tables and their legends are made of these, which are twice as large as the dots and squares of usual fonts. */
const dots: ReadonlyMap<string, Fence> = new Map([
  ['g', { path: 'M.03-.84H.87V0H.03z', size: 1, isFilled: true }],
  ['n', { path: 'M.04-.4a.4.4 0 1 0 .8 0a.4.4 0 1 0-.8 0z', size: 1, isFilled: true }],
])

/** What marks a letter as a vector stands above it, and so do the dots of derivatives. */
const vectors: ReadonlyMap<string, Fence> = new Map([
  ['&', { path: 'M.115-.62a.05 .05 0 1 0 .1 0a.05 .05 0 1 0-.1 0z', size: 1, isFilled: true }],
  ...[
    ['r', 'M.03-.69H.53M.43-.76L.53-.69L.43-.62'],
    ['s', 'M.03-.69H.53M.13-.76L.03-.69L.13-.62'],
    ['t', 'M.03-.69H.53M.43-.76L.53-.69L.43-.62M.13-.76L.03-.69L.13-.62'],
    ['v', 'M.03-.69H.53L.43-.76'],
    ['w', 'M.53-.69H.03L.13-.76'],
  ].map(([letter, path]): [string, Fence] => [letter!, { path: path!, size: 1 }]),
])

/** What open office programs write above letters */
const accents: ReadonlyMap<string, Fence> = new Map([
  ['\u20d7', vectors.get('r')!],
  ['^', { sign: 'ˆ', size: 1 }],
  ['~', { sign: '˜', size: 1 }],
])

const fonts: ReadonlyMap<string, ReadonlyMap<string, Fence>> = new Map([
  ['fences', fences],
  ['mtextra', vectors],
  ['euclidextra', vectors],
  ['opensymbol', accents],
  ['webdings', dots],
])

/** The letters of such fonts may also stand in the private range at U+F000. */
export function findFence(font: string, text: string): Fence | undefined {
  const known = fonts.get(fontKey(font))
  if (!known || text.length !== 1) return undefined
  const code = text.charCodeAt(0)
  return known.get(String.fromCharCode(code < 0xf000 ? code : code - 0xf000))
}
