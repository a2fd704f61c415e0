import type { StoredDocument } from '#office/schema/migration/json/json-doc-migrator.ts'
import { legacySchemaConfigs } from '#office/schema/migration/legacy/legacy-schema-configs.ts'
import { SchemaMigrator } from '#office/schema/migration/migrator.ts'
import { documentSchema } from '#office/schema/spec/document.ts'
import {
  type DocEngine,
  type EngineParts,
  type KnownDocument,
  openDocument,
  readDocument as read,
} from './doc-engine.ts'
import { documentPlugins } from './document-plugins.ts'
import '#office/styles/engine.css'
import '#office/styles/document.css'

const parts: EngineParts = {
  schema: documentSchema,
  migrator: new SchemaMigrator(documentSchema, legacySchemaConfigs),
  plugins: documentPlugins,
  // The text is drawn from the start on, and needs no more of its state than that.
  updateOptions: { defer: ['EditArea', 'Table'] },
}

export const readDocument = (json: StoredDocument, beginning?: KnownDocument) =>
  read(parts, json, beginning)

declare global {
  var Vellumra: DocEngine
}

globalThis.Vellumra = { createDocEngine: config => openDocument(parts, config) }
