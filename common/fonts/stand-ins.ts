import { localSource, measureFirst, type StandIn } from './device-fonts.ts'
import type { LetterKind } from './font-figures.ts'

/**
 * Full names of fonts that devices have, each as its maker writes it, in the order of `cuts`. Newer phones have all
 * cuts of Roboto in one file, which only goes by the name of the first.
 */
const sans = [
  ['Arial', 'ArialMT', 'Liberation Sans', 'Roboto', 'Roboto-Regular', 'Noto Sans Regular'],
  [
    'Arial Bold',
    'Arial-BoldMT',
    'Liberation Sans Bold',
    'Roboto Bold',
    'Source Sans Pro Bold',
    'Noto Sans Bold',
  ],
  ['Arial Italic', 'Arial-ItalicMT', 'Liberation Sans Italic', 'Roboto Italic', 'Noto Sans Italic'],
  [
    'Arial Bold Italic',
    'Arial-BoldItalicMT',
    'Liberation Sans Bold Italic',
    'Roboto Bold Italic',
    'Source Sans Pro Bold Italic',
    'Noto Sans Bold Italic',
  ],
]
/** One of them is on any device. */
export const usualSources = sans[0]!.map(localSource).join()

const standIns: Readonly<Record<LetterKind, readonly (readonly string[])[]>> = {
  sans,
  serif: [
    [
      'Times New Roman',
      'TimesNewRomanPSMT',
      'Liberation Serif',
      'Noto Serif',
      'Noto Serif Regular',
    ],
    ['Times New Roman Bold', 'TimesNewRomanPS-BoldMT', 'Liberation Serif Bold', 'Noto Serif Bold'],
    [
      'Times New Roman Italic',
      'TimesNewRomanPS-ItalicMT',
      'Liberation Serif Italic',
      'Noto Serif Italic',
    ],
    [
      'Times New Roman Bold Italic',
      'TimesNewRomanPS-BoldItalicMT',
      'Liberation Serif Bold Italic',
      'Noto Serif Bold Italic',
    ],
  ],
  mono: [
    [
      'Menlo Regular',
      'Menlo-Regular',
      'Liberation Mono',
      'Droid Sans Mono',
      'Noto Sans Mono Regular',
      'Courier New',
      'Cutive Mono',
    ],
    ['Menlo Bold', 'Menlo-Bold', 'Liberation Mono Bold', 'Noto Sans Mono Bold', 'Courier New Bold'],
    ['Menlo Italic', 'Menlo-Italic', 'Liberation Mono Italic', 'Courier New Italic'],
    [
      'Menlo Bold Italic',
      'Menlo-BoldItalic',
      'Liberation Mono Bold Italic',
      'Courier New Bold Italic',
    ],
  ],
  narrow: [
    [
      'Arial Narrow',
      'ArialNarrow',
      'Liberation Sans Narrow',
      'Roboto Condensed',
      'AvenirNextCondensed-Regular',
      ...sans[0]!,
    ],
    [
      'Arial Narrow Bold',
      'ArialNarrow-Bold',
      'Liberation Sans Narrow Bold',
      'Roboto Condensed Bold',
      'AvenirNextCondensed-Bold',
      ...sans[1]!,
    ],
    [
      'Arial Narrow Italic',
      'ArialNarrow-Italic',
      'Liberation Sans Narrow Italic',
      'Roboto Condensed Italic',
      'AvenirNextCondensed-Italic',
      ...sans[2]!,
    ],
    [
      'Arial Narrow Bold Italic',
      'ArialNarrow-BoldItalic',
      'Liberation Sans Narrow Bold Italic',
      'Roboto Condensed Bold Italic',
      'AvenirNextCondensed-BoldItalic',
      ...sans[3]!,
    ],
  ],
}

const foundStandIns = new Map<string, StandIn | undefined>()

/** At the beginning of each list, so many are names of one font. */
const namesOfFirst = 2

/** The first that the device has. `at` is the place of its cut. */
export function findStandIn(kind: LetterKind, at: number): StandIn | undefined {
  const key = `${kind} ${at}`
  if (!foundStandIns.has(key)) {
    const sources = standIns[kind][at]!
    // A font without its normal cut isn't there, and each vain look takes time.
    const normal = at > 0 ? findStandIn(kind, 0) : undefined
    const isFirstMissing = normal && standIns[kind][0]!.indexOf(normal.source) >= namesOfFirst
    const found = measureFirst(isFirstMissing ? sources.slice(namesOfFirst) : sources)
    foundStandIns.set(key, found)
  }
  return foundStandIns.get(key)
}
