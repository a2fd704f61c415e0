import type { Transform } from '#office/editing/transforms/transform.ts'
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'

/** What became of a document's JSON. */
export const MigrationStatus = {
  /** it was raised */
  DOC_SCHEMA_IS_OLDER: 0,
  DOC_SCHEMA_IS_NEWEST: 1,
  /** it is newer than all that is known here, or names no version */
  PKG_SCHEMA_IS_OLDER: 2,
} as const

/** Any part of it may be missing: it comes from a file. */
export type StoredDocument = Partial<NodeJson>

/** What old documents didn't hold themselves, and their app gives with them. */
export interface MigrationOptions {
  /** up to version 2 */
  readonly page_setup?: unknown
  /** the looks of text and headings, up to version 7 */
  readonly style?: unknown
  /** Applies the steps that were pending for the stored document. */
  readonly apply_steps?: (doc: RootNode, commentStore: CommentStore) => Transform
}

/** Gives the new JSON, or stores it in the migrator's `doc`. */
export type JsonMigration = (
  this: JsonDocMigrator,
  doc: StoredDocument,
) => StoredDocument | undefined

export interface JsonMigrationResult {
  readonly status: number
  readonly doc: StoredDocument
}

/**
 * Raises documents of the oldest versions, whose JSON no schema reads any more. The steps are those of the derived classes,
 * one for texts and one for presentations.
 */
export class JsonDocMigrator {
  doc: StoredDocument
  readonly options: MigrationOptions
  readonly migrators: readonly JsonMigration[]
  /** a whole number from 1, as `SchemaMigrator` makes sure; nothing when the document has attributes but names no version */
  readonly version: number | undefined
  readonly targetVersion: number

  constructor(doc: StoredDocument = {}, options: MigrationOptions = {}) {
    this.doc = doc
    this.options = options
    this.migrators = this.getMigrators()
    this.version = doc.attrs ? ((doc.attrs.schema ?? undefined) as number | undefined) : 1
    this.targetVersion = this.migrators.length + 1
  }

  /** The first raises version 1 to 2, each next one the version after. The constructor asks, once it has set `options`. */
  getMigrators(): readonly JsonMigration[] {
    throw new Error('Need to be implemented')
  }

  checkMigrationStatus(): number {
    const { version, targetVersion } = this
    if (version === targetVersion) return MigrationStatus.DOC_SCHEMA_IS_NEWEST
    return version !== undefined && version < targetVersion
      ? MigrationStatus.DOC_SCHEMA_IS_OLDER
      : MigrationStatus.PKG_SCHEMA_IS_OLDER
  }

  doMigration(): JsonMigrationResult {
    const status = this.checkMigrationStatus()
    if (status === MigrationStatus.DOC_SCHEMA_IS_OLDER) {
      for (const migrate of this.migrators.slice(this.version! - 1)) {
        this.doc = migrate.call(this, this.doc) ?? this.doc
      }
    }
    return { status, doc: this.doc }
  }

  static getDocType({ attrs }: StoredDocument): unknown {
    return attrs ? attrs.type : 'document'
  }
}
