import { SchemaMigrator } from '#office/schema/migration/migrator.ts'
import { presentationSchema } from '../schema/presentation-schema.ts'
import { presentationLegacySchemaConfigs } from './legacy-schema-configs.ts'

/** Raises presentations of every version to today's schema. */
export const presentationMigrator = new SchemaMigrator(
  presentationSchema,
  presentationLegacySchemaConfigs,
)
