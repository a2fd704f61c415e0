import type { SectionTag } from './section-tag.ts'

/** What stands between the numbers of a date, where that isn't "/". Some countries differ from their language. */
const dateSeparators: readonly (readonly [languages: ReadonlySet<string>, sign: string])[] = [
  [
    new Set(
      'az be bg cs de et fi hr hu is kk lv mk nb no pl ro ru sk sl sr tr uk fr-CH it-CH'.split(' '),
    ),
    '.',
  ],
  [new Set('da lt sv nl-NL pt-PT fr-CA en-CA'.split(' ')), '-'],
]
const otherCountries: ReadonlyMap<number, string> = new Map([
  [0x40f, 'is'],
  [0x413, 'nl-NL'],
  [0x810, 'it-CH'],
  [0x816, 'pt-PT'],
  [0xc0c, 'fr-CA'],
  [0x1009, 'en-CA'],
  [0x100c, 'fr-CH'],
])

/** "/" stands for the sign that the author's country has between the numbers of a date. */
export function findDateSeparator({ number, language }: SectionTag, home = ''): string {
  const named = otherCountries.get(number & 0xffff) ?? language ?? (number === 0 ? home : '')
  const found = dateSeparators.find(
    ([languages]) => languages.has(named) || languages.has(named.split('-', 1)[0]!),
  )
  return found ? `\\${found[1]}` : '/'
}
