import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentSchema } from '#office/schema/spec/document.ts'
import {
  type DocEngine,
  type EngineParts,
  type KnownDocument,
  openDocument,
  readDocument as read,
  type StoredState,
} from './doc-engine.ts'
import { documentPlugins } from './document-plugins.ts'
import { prepareDocument as prepare } from './prepare-document.ts'
import '#office/styles/engine.css'
import '#office/styles/document.css'

export const documentParts: EngineParts = {
  schema: documentSchema,
  plugins: documentPlugins,
  // Text is drawn from the start on, so the state of what comes later can wait.
  updateOptions: { defer: ['EditArea', 'Table'] },
  async loadMigrator() {
    const { documentMigrator } = await import('#office/schema/migration/document-migrator.ts')
    return documentMigrator
  },
}

export { createScripts, prepareMeasuring, prepareText } from './prepare-document.ts'

export const prepareDocument = (state: StoredState) => prepare(documentParts, state)
export const readDocument = (json: NodeJson, top?: KnownDocument) => read(documentParts, json, top)

declare global {
  /** the name by which apps reach the engine for texts */
  var Vellumra: DocEngine
}

globalThis.Vellumra = { createDocEngine: config => openDocument(documentParts, config) }
