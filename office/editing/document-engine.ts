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

/** With all that viewers load later, or not at all: documents of any version and text, which can be changed. */
export const editableDocumentParts: EngineParts = {
  ...documentParts,
  plugins: [...documentParts.plugins, ...documentPositionPlugins],
  // Changes and look-ups go by the state of the whole document, also before it is drawn.
  updateOptions: undefined,
  migrator: documentMigrator,
  // Files may begin with a table, where no change would find a paragraph.
  complete: doc => new DocumentPrependBasicBlockStep(doc.schema.version).applyMigration(doc),
  transforms: viewTransforms,
  pluginConfigs: { line_breaker: { scripts: { rules: allScripts } }, viewer: { highlights } },
}

// In place of the viewer's
globalThis.Vellumra = {
  createDocEngine: (config?: DocEngineConfig) => openDocument(editableDocumentParts, config),
}
