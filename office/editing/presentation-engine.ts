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

/** For presentations that can be changed. It has at once what a viewer loads only for some of them, or never. */
export const editablePresentationParts: EngineParts = {
  ...presentationParts,
  plugins: [...presentationParts.plugins, ...slidePositionPlugins],
  // A viewer works out the state of nodes as it draws them. Changes need that of all slides before.
  updateOptions: undefined,
  migrator: presentationMigrator,
  transforms: viewTransforms,
  pluginConfigs: { line_breaker: { scripts: { rules: allScripts } }, viewer: { highlights } },
}

// Apps find the engine under this name. The import above has published the one for viewers there.
globalThis.PresentationViewer = {
  createDocEngine: (config?: DocEngineConfig) => openDocument(editablePresentationParts, config),
}
