import invalidChartUrl from '#office/drawing/chart/invalid-chart.svg?inline'
import type { CommentJson } from '#office/model/comments/comment.ts'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { RootNode } from '#office/model/nodes/root-node.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { StoredDocument } from '#office/schema/migration/json/json-doc-migrator.ts'
import type { SchemaMigrator } from '#office/schema/migration/migrator.ts'
import type { PluginConfigs } from '#office/view/core/plugin-host/plugin-configs.ts'
import type { PluginSpec } from '#office/view/core/plugin-host/plugin-spec.ts'
import { EditorView } from '#office/view/core/view/editor-view.ts'
import type { ViewOptions } from '#office/view/core/view/view-options.ts'
import { keepSharedLooks, readNodes } from './read-nodes.ts'

export interface DocEngineConfig {
  /** a new document when absent; or what `readDocument` made of one */
  readonly doc?: StoredDocument | RootNode
  readonly comments?: readonly CommentJson[]
  /** takes the view in */
  readonly place?: Element
  readonly pluginConfigs?: PluginConfigs
}

/** What the page knows of an engine. */
export interface DocEngine {
  /** Shows a document page by page, to be read. Throws for one that can't be raised to the schema. */
  createDocEngine(config?: DocEngineConfig): EditorView
}

/** A document that was read before. */
export interface KnownDocument {
  readonly json: StoredDocument
  /** what `readDocument` made of it */
  readonly node: StoredDocument | RootNode
}

/** What makes the engine of one kind of documents. */
export interface EngineParts {
  readonly schema: Schema
  readonly migrator: SchemaMigrator
  readonly plugins: readonly PluginSpec[]
  readonly updateOptions?: Parameters<RootNode['updateState']>[0]
}

const pluginDefaults: PluginConfigs = {
  chart: {
    emptyImageUrl: invalidChartUrl,
    emptyImageSize: { width: 144, height: 144 },
  },
}

/**
 * Does in steps what takes `openDocument` the most time. Documents of older versions are left to it as they
 * are. What `beginning` has, too, is taken from there, and so needn't be drawn again.
 */
export function* readDocument(
  { schema, updateOptions }: EngineParts,
  json: StoredDocument,
  beginning?: KnownDocument,
): Generator<void, StoredDocument | RootNode> {
  const { type, attrs } = json
  if (!type || attrs?.type !== schema.name || attrs.schema !== schema.version) return json
  const known =
    beginning?.node instanceof RootNode
      ? { json: beginning.json as NodeJson, node: beginning.node }
      : undefined
  const root = yield* readNodes(schema, json as NodeJson, known)
  root.updateState(updateOptions)
  if (known) keepSharedLooks(root, known.node)
  return root
}

export function openDocument(
  parts: EngineParts,
  { doc, comments, place, pluginConfigs }: DocEngineConfig = {},
): EditorView {
  const { schema, plugins } = parts
  const current =
    doc instanceof RootNode
      ? { doc, comments: CommentStore.fromJSON(comments) }
      : raise(parts, doc, comments)
  const config = EditorView.mergeConfigs<ViewOptions>(
    { place, mode: 'viewer' },
    { schema, ...current, plugins },
    { pluginConfigs: pluginDefaults },
    { pluginConfigs },
  )
  return new EditorView(config)
}

function raise(
  { schema, migrator, updateOptions }: EngineParts,
  doc: StoredDocument = schema.getPresetJson(),
  comments?: readonly CommentJson[],
): Pick<ViewOptions, 'doc' | 'comments'> {
  const migrated = migrator.migrate(doc, comments)
  return { doc: migrated.getDoc(updateOptions), comments: migrated.getCommentStore() }
}
