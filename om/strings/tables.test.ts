/*
 * Holds the table of each language in languageTags to the sections, keys and placeholders of the
 * English one, in the same order, and allows no empty text.
 */
import { expect, it } from 'vitest'
import english from './enu.json'
import { languageTags } from './language-tags.ts'
import type { StringTable } from './lookup.ts'

const tables = import.meta.glob<StringTable>('./*.json', { eager: true, import: 'default' })

/** Keys in order, each with the placeholders of its text. */
function shape(table: StringTable): string[] {
  return Object.entries(table).flatMap(([section, texts]) =>
    Object.entries(texts).map(([key, text]) => {
      // Sorted, because a translation may turn the order round: "{1} / {0}" still gives "{0}{1}".
      const placeholders = text.match(/\{\d+\}/g) ?? []
      return `${section}:${key} ${placeholders.sort().join('')}`
    }),
  )
}

it.each([...languageTags.keys()])('%s has the texts of the English table', language => {
  const table = tables[`./${language}.json`] ?? {}
  expect(shape(table)).toEqual(shape(english))
  expect(Object.values(table).flatMap(texts => Object.values(texts))).not.toContain('')
})
