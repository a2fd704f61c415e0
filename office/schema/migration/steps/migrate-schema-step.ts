import type { RootNode } from '#office/model/nodes/root-node.ts'
import { MigrationStep } from './migration-step.ts'

/** Ends the migration from one version: the document says that it has the next. */
export class MigrateSchemaStep extends MigrationStep {
  override applyMigration(doc: RootNode): RootNode {
    return doc.duplicateWithAttrs({ schema: this.version + 1 })
  }
}

MigrateSchemaStep.register('migrateSchema')
