import { own } from '#common/own.ts'
import { languageTags } from './language-tags.ts'

/** Texts by section and key. `{0}` and `{1}` in a text stand for arguments. */
export type StringTable = Readonly<Record<string, Readonly<Record<string, string>>>>

/** One file per language, named by its three-letter code and loaded only when chosen. */
const tableFiles = import.meta.glob<StringTable>('./*.json', { import: 'default' })

let table: StringTable | null = null
let load: Promise<void> | null = null

/**
 * Makes `language` the language of the page. The first call decides, and later ones get its result. Only a
 * failure is forgotten: the next call tries again.
 */
export function loadStringTable(language: string): Promise<void> {
  load ??= loadTable(language).catch(error => {
    load = null
    throw error
  })
  return load
}

async function loadTable(language: string): Promise<void> {
  const loadFile = own(tableFiles, `./${language}.json`)
  if (!loadFile) throw new Error(`There are no texts for the language "${language}".`)
  table = await loadFile()
  document.documentElement.lang = languageTags.get(language) ?? ''
}

/**
 * The text of `key`, with its placeholders filled when arguments are given. What has no text
 * (yet) shows as "section:key".
 */
export function i18nText(
  section: string,
  key: string,
  ...args: readonly (string | number)[]
): string {
  const text = table && own(own(table, section) ?? {}, key)
  if (!text) return `${section}:${key}`
  if (args.length === 0) return text
  return text.replace(/\{(\d+)\}/g, (placeholder, index) => String(args[index] ?? placeholder))
}
