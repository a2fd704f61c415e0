import type { CommentJson } from '#office/model/comments/comment.ts'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { RootNode } from '#office/model/nodes/root-node.ts'
import type { StoredDocument } from '#office/schema/migration/json/json-doc-migrator.ts'
import { legacySchemaConfigs } from '#office/schema/migration/legacy/legacy-schema-configs.ts'
import { SchemaMigrator } from '#office/schema/migration/migrator.ts'
import { documentSchema } from '#office/schema/spec/document.ts'
import type { PluginConfigs } from '#office/view/core/plugin-host/plugin-configs.ts'
import { EditorView } from '#office/view/core/view/editor-view.ts'
import type { ViewOptions } from '#office/view/core/view/view-options.ts'
import { documentPlugins } from './document-plugins.ts'
import invalidChartUrl from './invalid-chart.svg?inline'
import { readNodes } from './read-nodes.ts'
import '#office/styles/document.css'

export interface DocEngineConfig {
  /** a new document when absent; or what `readDocument` made of one */
  readonly doc?: StoredDocument | RootNode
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

// The text is drawn from the start on, and needs no more of its state than that.
const updateOptions = { defer: ['EditArea', 'Table'] }

/**
 * Does in steps what takes `createDocEngine` the most time. Documents of older versions are left to it as they
 * are.
 */
export function* readDocument(json: StoredDocument): Generator<void, StoredDocument | RootNode> {
  const { type, attrs } = json
  if (!type || attrs?.type !== 'document' || attrs.schema !== documentSchema.version) return json
  const root = yield* readNodes(documentSchema, json as NodeJson)
  return root.updateState(updateOptions)
}

/** Shows a document page by page, to be read. Throws for one that can't be raised to the schema. */
export function createDocEngine({
  doc,
  comments,
  place,
  pluginConfigs,
}: DocEngineConfig = {}): EditorView {
  const current =
    doc instanceof RootNode
      ? { doc, comments: CommentStore.fromJSON(comments) }
      : raise(doc, comments)
  const config = EditorView.mergeConfigs<ViewOptions>(
    { place, mode: 'viewer' },
    {
      schema: documentSchema,
      ...current,
      plugins: documentPlugins,
    },
    { pluginConfigs: pluginDefaults },
    { pluginConfigs },
  )
  return new EditorView(config)
}

function raise(
  doc: StoredDocument = documentSchema.getPresetJson(),
  comments?: readonly CommentJson[],
): Pick<ViewOptions, 'doc' | 'comments'> {
  const migrated = migrator.migrate(doc, comments)
  return { doc: migrated.getDoc(updateOptions), comments: migrated.getCommentStore() }
}

export interface DocEngine {
  readonly createDocEngine: typeof createDocEngine
}

declare global {
  var Vellumra: DocEngine
}

globalThis.Vellumra = { createDocEngine }
