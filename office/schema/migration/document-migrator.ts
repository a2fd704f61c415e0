import { documentSchema } from '../spec/document.ts'
import { legacySchemaConfigs } from './legacy/legacy-schema-configs.ts'
import { SchemaMigrator } from './migrator.ts'

/** Raises documents of every version to today's schema. */
export const documentMigrator = new SchemaMigrator(documentSchema, legacySchemaConfigs)
