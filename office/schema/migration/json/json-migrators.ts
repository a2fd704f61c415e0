/*
 * Finds the class that raises a stored document's JSON; a type other than these two gives
 * undefined.
 */
import { DocumentJsonMigrator } from './document-json-migrator.ts'
import type { JsonDocMigrator, MigrationOptions, StoredDocument } from './json-doc-migrator.ts'
import { PresentationJsonMigrator } from './presentation-json-migrator.ts'

/**
 * Both classes inherit this constructor, so callers can create either alike.
 */
type JsonMigratorClass = new (doc: StoredDocument, options: MigrationOptions) => JsonDocMigrator

/** By the type of the document. */
export const jsonMigrators: ReadonlyMap<unknown, JsonMigratorClass> = new Map<
  unknown,
  JsonMigratorClass
>([
  ['document', DocumentJsonMigrator],
  ['presentation', PresentationJsonMigrator],
])
