import './operations.ts'
import { allScripts } from '#common/text/characters/all-scripts.ts'
import {
  type DocEngineConfig,
  type EngineParts,
  openDocument,
} from '#office/layout/viewer/doc-engine.ts'
import { documentParts } from '#office/layout/viewer/document-entry.ts'
import * as highlights from '#office/layout/viewer/highlights/document-highlights.ts'
import { documentPositionPlugins } from '#office/layout/viewer/indicators/document-position-plugins.ts'
import { documentMigrator } from '#office/schema/migration/document-migrator.ts'
import { DocumentPrependBasicBlockStep } from '#office/schema/migration/steps/prepend-basic-block-step.ts'
import { viewTransforms } from './transforms/view-transforms.ts'

/** For documents that can be changed. It has at once what a viewer loads only for some documents, or never. */
export const editableDocumentParts: EngineParts = {
  ...documentParts,
  plugins: [...documentParts.plugins, ...documentPositionPlugins],
  // A viewer works out the state of nodes as it draws them. Changes need that of the whole document before.
  updateOptions: undefined,
  migrator: documentMigrator,
  // Files may begin with a table, where no change would find a paragraph.
  complete: doc => new DocumentPrependBasicBlockStep(doc.schema.version).applyMigration(doc),
  transforms: viewTransforms,
  pluginConfigs: { line_breaker: { scripts: { rules: allScripts } }, viewer: { highlights } },
}

// Apps find the engine under this name. The import above has published the one for viewers there.
globalThis.Vellumra = {
  createDocEngine: (config?: DocEngineConfig) => openDocument(editableDocumentParts, config),
}
