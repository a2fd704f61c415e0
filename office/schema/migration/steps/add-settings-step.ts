import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { MigrationStep } from './migration-step.ts'

/** Puts settings at the start of documents that have none. */
export class AddSettingsMigrationStep extends MigrationStep {
  override applyMigration(doc: RootNode): RootNode {
    if (doc.queryChild('settings')) return doc
    return doc.replace(0, 0, Slice.from(doc.schema.nodeType('settings').createFilled()))
  }

  override getMigrationPosMap(doc: RootNode): ReplacePosMap | null {
    return doc.queryChild('settings') ? null : ReplacePosMap.create([0, 0, 1])
  }
}

/** JSON names the steps of documents and those of presentations apart, also where they do the same. */
export class DocumentAddSettingsMigrationStep extends AddSettingsMigrationStep {}

DocumentAddSettingsMigrationStep.register('documentAddSettingsMigration')
