import type { CommentJson } from '#office/model/comments/comment.ts'
import type { StoredDocument } from '#office/schema/migration/json/json-doc-migrator.ts'
import { legacySchemaConfigs } from '#office/schema/migration/legacy/legacy-schema-configs.ts'
import { SchemaMigrator } from '#office/schema/migration/migrator.ts'
import { documentSchema } from '#office/schema/spec/document.ts'
import type { PluginConfigs } from '#office/view/core/plugin-host/plugin-configs.ts'
import { EditorView } from '#office/view/core/view/editor-view.ts'
import type { ViewOptions } from '#office/view/core/view/view-options.ts'
import { documentPlugins } from './document-plugins.ts'
import invalidChartUrl from './invalid-chart.svg?inline'
import '#office/styles/document.css'

export interface DocEngineConfig {
  /** a new document when absent */
  readonly doc?: StoredDocument
  readonly comments?: readonly CommentJson[]
  /** takes the view in */
  readonly place?: Element
  readonly pluginConfigs?: PluginConfigs
}

const migrator = new SchemaMigrator(documentSchema, legacySchemaConfigs)

const pluginDefaults: PluginConfigs = {
  chart: {
    emptyImageUrl: invalidChartUrl,
    emptyImageSize: { width: 144, height: 144 },
  },
}

/** Shows a document page by page, to be read. Throws for one that can't be raised to the schema. */
export function createDocEngine({
  doc,
  comments,
  place,
  pluginConfigs,
}: DocEngineConfig = {}): EditorView {
  const migrated = migrator.migrate(doc ?? documentSchema.getPresetJson(), comments)
  const config = EditorView.mergeConfigs<ViewOptions>(
    { place, mode: 'viewer' },
    {
      schema: documentSchema,
      // The text is drawn from the start on, and needs no more of its state than that.
      doc: migrated.getDoc({ defer: ['EditArea', 'Table'] }),
      comments: migrated.getCommentStore(),
      plugins: documentPlugins,
    },
    { pluginConfigs: pluginDefaults },
    { pluginConfigs },
  )
  return new EditorView(config)
}

export interface DocEngine {
  readonly createDocEngine: typeof createDocEngine
}

declare global {
  var Vellumra: DocEngine
}

globalThis.Vellumra = { createDocEngine }
