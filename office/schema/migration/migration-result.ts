import type { StepJson } from '#office/editing/steps/step.ts'
import type { CommentJson } from '#office/model/comments/comment.ts'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import { Mapping } from '#office/model/maps/mapping.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { UpdateOptions } from '#office/model/state/state-updater.ts'

/** The document as a node of the current schema, or as JSON: each can be made from the other. */
type GivenDocument = { doc: RootNode; json_doc?: NodeJson } | { doc?: RootNode; json_doc: NodeJson }

interface MoreFields {
  /** the document was of an older version */
  migrated?: boolean
  comments?: CommentStore
  /** as they were given; null when steps changed them */
  json_comments?: readonly CommentJson[] | null
  /** over all steps */
  remapping?: Mapping
  /** all that were applied, in order */
  json_steps?: readonly StepJson[]
  /** without those that were pending for the stored document */
  json_migration_steps?: readonly StepJson[]
}

export type MigrationFields = GivenDocument & MoreFields

/** A document in the current version. Each form is made when it is first asked for, and kept. */
export class MigrationResult {
  readonly #schema: Schema
  readonly #fields: MigrationFields

  constructor(schema: Schema, fields: MigrationFields) {
    this.#schema = schema
    this.#fields = { ...fields }
  }

  isMigrated(): boolean {
    return this.#fields.migrated ?? false
  }

  /** The options only count where the document hasn't been read yet. */
  getDoc(options?: UpdateOptions): RootNode {
    this.#fields.doc ??= loadRoot(this.#schema, this.getJsonDoc(), options)
    return this.#fields.doc
  }

  getJsonDoc(): NodeJson {
    this.#fields.json_doc ??= this.getDoc().toJSON()
    return this.#fields.json_doc
  }

  getCommentStore(): CommentStore {
    this.#fields.comments ??= CommentStore.fromJSON(this.#fields.json_comments)
    return this.#fields.comments
  }

  getJsonCommentStore(): readonly CommentJson[] {
    this.#fields.json_comments ??= this.getCommentStore().toJSON()
    return this.#fields.json_comments
  }

  getRemapping(): Mapping {
    this.#fields.remapping ??= new Mapping()
    return this.#fields.remapping
  }

  getJsonSteps(): readonly StepJson[] {
    this.#fields.json_steps ??= []
    return this.#fields.json_steps
  }

  getJsonMigrationSteps(): readonly StepJson[] {
    this.#fields.json_migration_steps ??= []
    return this.#fields.json_migration_steps
  }
}

/** The document with its derived state. */
export function loadRoot(schema: Schema, json: NodeJson, options?: UpdateOptions): RootNode {
  return (schema.nodeFromJSON(json) as RootNode).updateState(options)
}
