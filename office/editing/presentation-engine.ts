import './operations.ts'
import { allScripts } from '#common/text/characters/all-scripts.ts'
import {
  type DocEngineConfig,
  type EngineParts,
  openDocument,
} from '#office/layout/viewer/doc-engine.ts'
import * as highlights from '#office/presentation/highlights/slide-highlights.ts'
import { slidePositionPlugins } from '#office/presentation/highlights/slide-position-plugins.ts'
import { presentationMigrator } from '#office/presentation/migration/presentation-migrator.ts'
import { presentationParts } from '#office/presentation/viewer/presentation-entry.ts'
import { viewTransforms } from './transforms/view-transforms.ts'

/** With all that viewers load later, or not at all: presentations of any version and text, which can be changed. */
export const editablePresentationParts: EngineParts = {
  ...presentationParts,
  plugins: [...presentationParts.plugins, ...slidePositionPlugins],
  // Changes and look-ups go by the state of all slides, also before they are drawn.
  updateOptions: undefined,
  migrator: presentationMigrator,
  transforms: viewTransforms,
  pluginConfigs: { line_breaker: { scripts: { rules: allScripts } }, viewer: { highlights } },
}

// In place of the viewer's
globalThis.PresentationViewer = {
  createDocEngine: (config?: DocEngineConfig) => openDocument(editablePresentationParts, config),
}
