import type { LegacySchemaConfigs } from '../legacy-schemas.ts'

/** Of documents. So far only those of the current version can be read. */
export const legacySchemaConfigs: LegacySchemaConfigs = Array.from({ length: 13 }, () => null)
