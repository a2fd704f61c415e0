/*
 * Builds the records for validation rules and conditional formats. Ranges come in two forms that
 * must not be mixed: functions with a `RangeInput` turn it into an array, while the others pass
 * labels on without parsing them.
 */
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import { type CommandRecord, type RangeInput, toRangeArray } from './command-record.ts'

/* Validation and conditional formats. Where a range is a string, it is a label, as in formulas: "B2:D5". */

export function createAddValidationRangeCommand(
  id: string,
  validId: string,
  range: RangeInput,
): CommandRecord {
  return { cmd: 'add_validation_range', id, validId, range: toRangeArray(range) }
}

/**
 * The rule goes in as one object, with its range beside it as a label, whereas adding a range to
 * an existing rule takes a `RangeInput`.
 */
export function createCreateValidationCommand(
  id: string,
  validation: FeatureJson,
  range: string,
): CommandRecord {
  return { cmd: 'create_validation', id, validation, range }
}

export function createRemoveValidationCommand(
  id: string,
  validId: string,
  range: string,
): CommandRecord {
  return { cmd: 'remove_validation', id, validId, range }
}

export function createRemoveAllValidationCommand(id: string, range: RangeInput): CommandRecord {
  return { cmd: 'remove_all_validation', id, range: toRangeArray(range) }
}

export function createCreateCfCommand(id: string, cf: FeatureJson, index?: number): CommandRecord {
  // Without an `index` the field is undefined, and the place is left to whoever runs the record.
  return { cmd: 'create_cf', id, cf, index }
}

export function createRemoveCfCommand(id: string, cfId: string): CommandRecord {
  return { cmd: 'remove_cf', id, cfId }
}

export function createUpdateCfRangesCommand(
  id: string,
  cfId: string,
  ranges: readonly string[],
): CommandRecord {
  return { cmd: 'update_cf_ranges', id, cfId, ranges }
}
