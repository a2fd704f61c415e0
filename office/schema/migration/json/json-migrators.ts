import type { JsonDocMigrator, MigrationOptions, StoredDocument } from './json-doc-migrator.ts'

type JsonMigratorClass = new (doc: StoredDocument, options: MigrationOptions) => JsonDocMigrator

/** By the type of the document; null where every document is new enough for a schema to read it. */
export const jsonMigrators: ReadonlyMap<unknown, JsonMigratorClass | null> = new Map([
  ['document', null],
  ['presentation', null],
])
