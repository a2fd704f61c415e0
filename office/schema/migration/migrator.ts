// Registers the step that `createContexts` adds to each version by its name.
import './steps/migrate-schema-step.ts'
import { Step, type StepJson } from '#office/editing/steps/step.ts'
import { Transform } from '#office/editing/transforms/transform.ts'
import type { CommentJson } from '#office/model/comments/comment.ts'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import { Mapping } from '#office/model/maps/mapping.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { RootNode } from '#office/model/nodes/root-node.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { emptyArray, emptyObject } from '#office/model/values/empty.ts'
import {
  JsonDocMigrator,
  type MigrationOptions,
  type StoredDocument,
} from './json/json-doc-migrator.ts'
import { jsonMigrators } from './json/json-migrators.ts'
import {
  buildLegacySchemas,
  createContexts,
  firstLegacyVersion,
  type LegacySchemaConfigs,
  type MigrationContext,
} from './legacy-schemas.ts'
import { MigrationError } from './migration-error.ts'
import { loadRoot, MigrationResult } from './migration-result.ts'

/** A document on its way to the current version. */
interface Passage {
  doc?: RootNode
  commentStore: CommentStore
  remapping?: Mapping
  /** all that were applied, in order */
  readonly steps: StepJson[]
  /** without those that were pending for the stored document */
  readonly migrationSteps: StepJson[]
}

/** Raises stored documents of every version to the current schema. */
export class SchemaMigrator {
  readonly #schema: Schema
  readonly #contexts: readonly MigrationContext[]
  readonly #firstVersion: number

  constructor(schema: Schema, configs: LegacySchemaConfigs) {
    if (configs.length !== schema.version) {
      throw new Error(
        `The legacy schema configs does not match the schema version: ${configs.length}, ${schema.version}`,
      )
    }
    this.#schema = schema
    this.#contexts = createContexts(configs)
    this.#firstVersion = firstLegacyVersion(configs)
  }

  getCurrentSchema(): Schema {
    return this.#schema
  }

  /** The schema that read documents of the version. */
  fetch(version: number): Schema {
    if (version < 0) throw new RangeError(`Given schema version is invalid: ${version}`)
    buildLegacySchemas(this.#schema, this.#contexts, version)
    return this.#contexts[version]?.schema ?? this.#schema
  }

  migrate(
    docJson: StoredDocument,
    commentsJson: readonly CommentJson[] = emptyArray,
    options: MigrationOptions = emptyObject,
  ): MigrationResult {
    checkVersion(docJson)
    const json = raiseJson(docJson, options) as NodeJson
    const latest = this.#schema.version
    // The oldest documents have no attributes, but `raiseJson` has given them some, with their version.
    const version = Number(json.attrs?.schema ?? latest)
    if (version > latest) {
      throw new MigrationError(
        `Json version (${version}) is newer than schema version (${latest}).`,
        MigrationError.ERR_SCHEMA_INVALID,
      )
    }
    if (version < this.#firstVersion) throw loadingError(version)

    const commentStore = CommentStore.fromJSON(commentsJson)
    const passage: Passage = { commentStore, steps: [], migrationSteps: [] }
    this.#raiseDocument(passage, json, version, options)

    const { doc } = passage
    const isCurrent = doc?.schema === this.#schema
    return new MigrationResult(this.#schema, {
      migrated: version !== latest,
      ...(isCurrent ? { doc } : { json_doc: doc?.toJSON() ?? json }),
      comments: passage.commentStore,
      json_comments: passage.commentStore === commentStore ? commentsJson : null,
      remapping: passage.remapping,
      json_steps: passage.steps,
      json_migration_steps: passage.migrationSteps,
    })
  }

  /** From schema to schema. Pending steps belong to the first of them, which may be the current one. */
  #raiseDocument(passage: Passage, json: NodeJson, from: number, options: MigrationOptions): void {
    let version = from
    if (options.apply_steps) {
      passage.doc = this.#load(json, version)
      applyPendingSteps(passage, passage.doc, options.apply_steps)
      version = Number(passage.doc.attrs.schema)
    }
    for (; version < this.#schema.version; version++) {
      passage.doc = this.#load(passage.doc ?? json, version)
      const steps = this.#contexts[version]?.steps ?? []
      if (steps.length > 0) runMigrationSteps(passage, passage.doc, version, steps, options)
    }
  }

  #load(doc: RootNode | NodeJson, version: number): RootNode {
    const schema = this.fetch(version)
    const isRead = doc instanceof RootNode
    if (isRead && doc.schema === schema) return doc
    try {
      return loadRoot(schema, isRead ? doc.toJSON() : doc)
    } catch (error) {
      console.error(error)
      throw loadingError(version, error)
    }
  }
}

/** A document that names no version is current, or so old that it has no attributes. */
function checkVersion({ attrs }: StoredDocument): void {
  const version = attrs?.schema ?? 1
  if (Number.isInteger(version) && Number(version) >= 1) return
  throw new MigrationError(
    `Json version (${String(version)}) is no whole number from 1.`,
    MigrationError.ERR_SCHEMA_INVALID,
  )
}

function raiseJson(json: StoredDocument, options: MigrationOptions): StoredDocument {
  const Migrator = jsonMigrators.get(JsonDocMigrator.getDocType(json))
  if (Migrator === undefined) throw new Error('Can not migrate file of Invalid type')
  return new Migrator(json, options).doMigration().doc
}

function applyPendingSteps(
  passage: Passage,
  doc: RootNode,
  apply: NonNullable<MigrationOptions['apply_steps']>,
): void {
  try {
    const transform = apply(doc, passage.commentStore)
    if (transform.length > 0) passage.steps.push(...takeOver(passage, transform))
  } catch (error) {
    // Without these steps, the document is as it was stored last, once its state is up to date again.
    doc.updateState()
    console.error('Failed to apply pending steps.', error)
  }
}

function runMigrationSteps(
  passage: Passage,
  doc: RootNode,
  version: number,
  steps: readonly StepJson[],
  options: MigrationOptions,
): void {
  try {
    const transform = new Transform(doc, passage.commentStore)
    for (const step of steps) {
      transform.step(Step.fromJSON(doc.schema, { ...step, migration_options: options }))
    }
    const applied = takeOver(passage, transform)
    passage.steps.push(...applied)
    passage.migrationSteps.push(...applied)
  } catch (error) {
    console.error(error)
    throw new MigrationError(
      `Migration failed when applying steps in schema ${version}.`,
      MigrationError.ERR_MIGRATION_FAILED,
      { cause: error },
    )
  }
}

/** Goes on with the result of the transform. Gives its steps as JSON. */
function takeOver(passage: Passage, transform: Transform): readonly StepJson[] {
  const steps = transform.steps.map(step => step.toJSON())
  passage.doc = transform.doc
  passage.commentStore = transform.commentStore
  passage.remapping ??= new Mapping()
  passage.remapping.appendMapping(transform.toRemapping())
  return steps
}

function loadingError(version: number, cause?: unknown): MigrationError {
  return new MigrationError(
    `Migration failed when loading doc in schema ${version}.`,
    MigrationError.ERR_MIGRATION_FAILED,
    { cause },
  )
}
