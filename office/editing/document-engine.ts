import './operations.ts'
import { allScripts } from '#common/text/characters/all-scripts.ts'
import { type DocEngineConfig, openDocument } from '#office/layout/viewer/doc-engine.ts'
import { documentParts } from '#office/layout/viewer/document-entry.ts'
import { documentPositionPlugins } from '#office/layout/viewer/indicators/document-position-plugins.ts'
import { documentMigrator } from '#office/schema/migration/document-migrator.ts'
import { viewTransforms } from './transforms/view-transforms.ts'

const parts = {
  ...documentParts,
  plugins: [...documentParts.plugins, ...documentPositionPlugins],
  migrator: documentMigrator,
  transforms: viewTransforms,
  scripts: { rules: allScripts },
}

// In place of the viewer's, which loads none of this: documents of all versions, which can be changed.
globalThis.Vellumra = {
  createDocEngine: (config?: DocEngineConfig) => openDocument(parts, config),
}
