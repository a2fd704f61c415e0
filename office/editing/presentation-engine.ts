import './operations.ts'
import { allScripts } from '#common/text/characters/all-scripts.ts'
import { type DocEngineConfig, openDocument } from '#office/layout/viewer/doc-engine.ts'
import { slidePositionPlugins } from '#office/presentation/highlights/slide-position-plugins.ts'
import { presentationMigrator } from '#office/presentation/migration/presentation-migrator.ts'
import { presentationParts } from '#office/presentation/viewer/presentation-entry.ts'
import { viewTransforms } from './transforms/view-transforms.ts'

const parts = {
  ...presentationParts,
  plugins: [...presentationParts.plugins, ...slidePositionPlugins],
  migrator: presentationMigrator,
  transforms: viewTransforms,
  scripts: { rules: allScripts },
}

// In place of the viewer's, which loads none of this: presentations of all versions, which can be changed.
globalThis.PresentationViewer = {
  createDocEngine: (config?: DocEngineConfig) => openDocument(parts, config),
}
