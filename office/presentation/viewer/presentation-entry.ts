/*
 * Ties the shared document engine to presentations: the schema, plugins and options in
 * `presentationParts` go with each call that reads, prepares or opens a document. Importing the
 * module has an effect of its own, as it sets `PresentationViewer` on `globalThis`.
 */
import {
  type DocEngine,
  type EngineParts,
  type KnownDocument,
  openDocument,
  readDocument as read,
  type StoredState,
} from '#office/layout/viewer/doc-engine.ts'
import { prepareDocument as prepare } from '#office/layout/viewer/prepare-document.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { presentationSchema } from '../schema/presentation-schema.ts'
import { presentationPlugins } from './presentation-plugins.ts'
import '#office/styles/engine.css'
import '#office/styles/presentation.css'

export const presentationParts: EngineParts = {
  schema: presentationSchema,
  plugins: presentationPlugins,
  // Each slide is worked out when it is drawn, and each object on it.
  updateOptions: { defer: ['SlideContainer', 'SlideContentContainer'] },
  // The import is dynamic, so this module asks for the migrator's code only when the method is
  // called.
  async loadMigrator() {
    const { presentationMigrator } = await import('../migration/presentation-migrator.ts')
    return presentationMigrator
  },
}

export {
  createScripts,
  prepareMeasuring,
  prepareText,
} from '#office/layout/viewer/prepare-document.ts'

export const prepareDocument = (state: StoredState) => prepare(presentationParts, state)
export const readDocument = (json: NodeJson, top?: KnownDocument) =>
  read(presentationParts, json, top)

/**
 * This has to be `var`: `let` or `const` wouldn't give `globalThis` a property of this type.
 */
declare global {
  var PresentationViewer: DocEngine
}

globalThis.PresentationViewer = {
  createDocEngine: config => openDocument(presentationParts, config),
}
