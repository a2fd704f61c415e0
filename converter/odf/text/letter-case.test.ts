/*
 * Checks that `LetterCase` changes letters by transform and language, also where a word runs
 * across texts.
 */
import { expect, it } from 'vitest'
import { LetterCase } from './letter-case.ts'

// The "s" that opens the second text stays small because "two" ended within a word, and the last
// "e" because it follows a digit.
it.each([
  ['lowercase', ['STRASSE ', 'Éa'], 'strasse éa'],
  ['capitalize', ['one two', 's o’clock, ', 'é2e'], 'One Twos O’clock, É2e'],
  ['none', ['aB'], 'aB'],
])('shows %s letters, also of words in several parts', (form, texts, shown) => {
  // One instance takes the texts in order, as it remembers whether the last one ended within a
  // word.
  const letters = new LetterCase()
  const look = new Map([['fo:text-transform', form]])
  expect(texts.map(text => letters.show(text, look)).join('')).toBe(shown)
})

it.each([
  ['tr', 'ılık İnce'],
  // Files say so of texts in no language.
  ['none', 'ilik Ince'],
])('changes letters as the language %s has them', (language, shown) => {
  const show = (form: string, text: string) =>
    new LetterCase().show(
      text,
      new Map([
        ['fo:text-transform', form],
        ['fo:language', language],
      ]),
    )
  expect(`${show('lowercase', 'ILIK')} ${show('capitalize', 'ince')}`).toBe(shown)
})
