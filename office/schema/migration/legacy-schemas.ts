import type { StepJson } from '#office/editing/steps/step.ts'
import { mergeSpec } from '#office/model/schema/merge-spec.ts'
import { Schema } from '#office/model/schema/schema.ts'
import type { SchemaSpec, SchemaSpecOverride } from '#office/model/schema/schema-spec.ts'

type SchemaClass = new (spec: SchemaSpec) => Schema

/** How one version differed from the next, and the steps that lead from it to that. */
export interface LegacySchemaConfig {
  /** undoes on the next version's schema what that one brought */
  readonly diff?: SchemaSpecOverride
  readonly steps?: readonly StepJson[]
  /** For apps: the class of the version's schema, or a function that makes it from that of the next version. */
  readonly _schema?: SchemaClass | ((next: SchemaClass) => SchemaClass)
}

/** By version; null for the oldest, which are raised as JSON (`json/`) before any schema reads them. */
export type LegacySchemaConfigs = readonly (LegacySchemaConfig | null)[]

export interface MigrationContext extends LegacySchemaConfig {
  readonly steps: readonly StepJson[]
  /** made when it is first needed */
  schema?: Schema
}

/** Each version gets one more step at the end, which raises the document to the next. */
export function createContexts(configs: LegacySchemaConfigs): readonly MigrationContext[] {
  const first = firstLegacyVersion(configs)
  return configs.map((config, version) => {
    if (version < first) return { steps: [] }
    const steps = [...(config?.steps ?? []), { stepType: 'migrateSchema' }]
    return {
      ...config,
      diff: { ...config?.diff, version },
      steps: steps.map(step => ({ ...step, version })),
    }
  })
}

/** The oldest version that a schema can read. */
export function firstLegacyVersion(configs: LegacySchemaConfigs): number {
  const first = configs.findIndex(config => config !== null)
  return first === -1 ? configs.length : first
}

/** Makes the schemas of that version and all newer ones. Each is derived from the next one. */
export function buildLegacySchemas(
  current: Schema,
  contexts: readonly MigrationContext[],
  from = 0,
): void {
  let next = current
  for (const context of contexts.slice(from).reverse()) {
    context.schema ??= deriveSchema(next, context)
    next = context.schema
  }
}

function deriveSchema(next: Schema, { diff, _schema }: MigrationContext): Schema {
  if (!_schema) return diff ? next.copy(diff) : next
  const Class = isSchemaClass(_schema) ? _schema : _schema(next.constructor as SchemaClass)
  return new Class(mergeSpec(next.rawSpec, diff))
}

function isSchemaClass(value: NonNullable<LegacySchemaConfig['_schema']>): value is SchemaClass {
  return value === Schema || value.prototype instanceof Schema
}
