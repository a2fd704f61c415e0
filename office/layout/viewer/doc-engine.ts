import invalidChartUrl from '#office/drawing/chart/invalid-chart.svg?inline'
import type { ViewTransforms } from '#office/editing/transforms/view-transforms.ts'
import type { CommentJson } from '#office/model/comments/comment.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { RootNode } from '#office/model/nodes/root-node.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { UpdateOptions } from '#office/model/state/state-updater.ts'
import type { StoredDocument } from '#office/schema/migration/json/json-doc-migrator.ts'
import type { SchemaMigrator } from '#office/schema/migration/migrator.ts'
import type { PluginConfigs } from '#office/view/core/plugin-host/plugin-configs.ts'
import type { PluginSpec } from '#office/view/core/plugin-host/plugin-spec.ts'
import { EditorView } from '#office/view/core/view/editor-view.ts'
import type { ViewOptions } from '#office/view/core/view/view-options.ts'
import { readNodes } from './read-nodes.ts'
import { keepSharedLooks, readListMarkers } from './shared-looks.ts'

export interface DocEngineConfig {
  /** a new document when absent; or what `readDocument` made of one */
  readonly doc?: StoredDocument | RootNode
  readonly comments?: readonly CommentJson[]
  /** the element that the view is put into */
  readonly place?: Element
  readonly pluginConfigs?: PluginConfigs
}

/** What an engine offers to the page that loads it. */
export interface DocEngine {
  /** Shows a document page by page, to be read. Throws for an older version if the engine has no migrator. */
  createDocEngine(config?: DocEngineConfig): EditorView
}

/** A document that was read before, such as the first pages of one whose rest has come since. */
export interface KnownDocument {
  readonly json: NodeJson
  /** what `readDocument` made of it */
  readonly node: RootNode
}

/** What makes the engine of one kind of documents. */
export interface EngineParts {
  readonly schema: Schema
  readonly plugins: readonly PluginSpec[]
  readonly updateOptions?: UpdateOptions
  /** Loads what upgrades documents of older versions. */
  loadMigrator(): Promise<SchemaMigrator>
  /** for an engine that upgrades them by itself */
  readonly migrator?: SchemaMigrator
  /** for an engine whose documents are changed */
  readonly transforms?: ViewTransforms
  /** for such an engine: fills in what changes rely on and readers can do without */
  complete?(doc: RootNode): RootNode
  /** for an engine that has all parts from the beginning: others load some with the first document that needs them */
  readonly pluginConfigs?: PluginConfigs
}

/** A document as it is stored, with its comments. */
export interface StoredState {
  readonly doc: StoredDocument
  readonly comments?: readonly CommentJson[]
}

/** A document in the current version. */
export interface CurrentState extends StoredState {
  readonly doc: NodeJson
}

const pluginDefaults: PluginConfigs = {
  chart: {
    emptyImageUrl: invalidChartUrl,
    /** px */
    emptyImageSize: { width: 144, height: 144 },
  },
}

/** Whether the engine can show it as it is. */
export function isCurrent(schema: Schema, doc: StoredDocument): doc is NodeJson {
  return doc.type !== undefined && doc.attrs?.type === schema.name && schema.testVersion(doc)
}

/**
 * Does in steps what takes `openDocument` the most time. Nodes that `top` has, too, are taken from there, so that they
 * needn't be drawn again.
 */
export function* readDocument(
  { schema, updateOptions }: EngineParts,
  json: NodeJson,
  top?: KnownDocument,
): Generator<void, RootNode> {
  const root = yield* readNodes(schema, json, top)
  // Before the update, which counts the items of lists anew, also in the nodes that both documents share.
  const markers = top && readListMarkers(top.node)
  root.updateState(updateOptions)
  if (markers) keepSharedLooks(root, top.node, markers)
  return root
}

export function openDocument(
  parts: EngineParts,
  { doc, comments, place, pluginConfigs }: DocEngineConfig = {},
): EditorView {
  const { schema, plugins, transforms } = parts
  const current = doc instanceof RootNode ? { doc, comments } : read(parts, doc, comments)
  const config = EditorView.mergeConfigs<ViewOptions>(
    { place, mode: 'viewer' },
    { schema, ...current, plugins, transforms },
    { pluginConfigs: pluginDefaults },
    { pluginConfigs: parts.pluginConfigs },
    { pluginConfigs },
  )
  return new EditorView(config)
}

const same = (doc: RootNode) => doc

function read(
  { schema, migrator, updateOptions, complete = same }: EngineParts,
  doc: StoredDocument = schema.getPresetJson(),
  comments?: readonly CommentJson[],
): Pick<ViewOptions, 'doc' | 'comments'> {
  if (migrator) {
    const migrated = migrator.migrate(doc, comments)
    const current = complete(migrated.getDoc(updateOptions))
    return { doc: current, comments: migrated.getCommentStore() }
  }
  if (isCurrent(schema, doc)) {
    return { doc: (schema.nodeFromJSON(doc) as RootNode).updateState(updateOptions), comments }
  }
  throw new Error('The document is of another version: `prepareDocument` raises older ones.')
}
