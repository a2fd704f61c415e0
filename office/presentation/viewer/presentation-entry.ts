import {
  type DocEngine,
  type EngineParts,
  openDocument,
  readDocument as read,
} from '#office/layout/viewer/doc-engine.ts'
import type { StoredDocument } from '#office/schema/migration/json/json-doc-migrator.ts'
import { presentationMigrator } from '../migration/presentation-migrator.ts'
import { presentationSchema } from '../schema/presentation-schema.ts'
import { presentationPlugins } from './presentation-plugins.ts'
import '#office/styles/engine.css'
import '#office/styles/presentation.css'

const parts: EngineParts = {
  schema: presentationSchema,
  migrator: presentationMigrator,
  plugins: presentationPlugins,
  // Each slide is worked out when it is drawn.
  updateOptions: { defer: ['SlideContainer'] },
}

export const readDocument = (json: StoredDocument) => read(parts, json)

declare global {
  var PresentationViewer: DocEngine
}

globalThis.PresentationViewer = { createDocEngine: config => openDocument(parts, config) }
