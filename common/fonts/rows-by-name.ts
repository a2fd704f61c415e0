import { fontNameKey } from './font-names.ts'

/** Gives the row of a family in a table of fonts, by its name as `fontNameKey` writes it. */
export type FindRow = (key: string) => string | undefined

/** Each row has the names of a font before its colon: "arial, helvetica: sans …". Where several have a name, the last one counts. */
export function rowsByName(...tables: readonly string[]): FindRow {
  const rows = new Map<string, string>()
  for (const row of tables.join('\n').trim().split('\n')) {
    for (const name of row.slice(0, row.indexOf(':')).split(',')) rows.set(fontNameKey(name), row)
  }
  return key => rows.get(key)
}
