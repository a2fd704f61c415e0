import type { CfJson } from '../../features/conditional-formats/cf-json.ts'
import {
  convertCfRule,
  type EnteredCf,
} from '../../features/conditional-formats/convert-cf-rule.ts'
import { unionRanges } from '../../range/range-sets.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { createId } from '../../shared/create-id.ts'
import { RangeAddress } from '../../syntax/range-address.ts'
import type { CommandRecord } from '../commands/command-record.ts'
import {
  createCreateCfCommand,
  createCreateValidationCommand,
  createRemoveAllValidationCommand,
  createRemoveCfCommand,
  createUpdateCfRangesCommand,
} from '../commands/rule-commands.ts'
import type { EditContext } from './edit-context.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'
import { readValidationSettings, type ValidationSettings } from './validation-settings.ts'

export async function buildValidation(
  context: EditContext,
  id: string,
  settings: ValidationSettings,
  ranges: readonly SheetRange[],
): Promise<Records> {
  const rule = readValidationSettings(settings)
  await context.demandSheet(id)
  await context.demandRanges(id, ranges)
  const areas = unionRanges(ranges.map(range => range.clone().normalize().toArray())).map(area =>
    SheetRange.fromArray(area),
  )
  const { dataBridge, workbook } = context
  const existing = await dataBridge.checkExistValidation(id, rule, areas)
  // Areas where the same rule holds already stay as they are.
  const changed: SheetRange[] = []
  for (const area of areas) {
    const ids = await dataBridge.getRangeValidId(id, area.from, area.to)
    const isThere = existing !== null && ids.flat().every(one => one === existing)
    if (!isThere) changed.push(area)
  }
  demand(changed.length > 0)
  const sheet = workbook.getSheetById(id) ?? undefined
  return [
    ...changed.map(area => createRemoveAllValidationCommand(id, area)),
    ...changed.map(area =>
      createCreateValidationCommand(id, rule, RangeAddress.toLabel(area, sheet)),
    ),
  ]
}

export async function buildNoValidation(
  context: EditContext,
  id: string,
  ranges: readonly SheetRange[],
): Promise<Records> {
  await context.demandSheet(id)
  await context.demandRanges(id, ranges)
  return ranges.map(range => createRemoveAllValidationCommand(id, range))
}

async function demandLabels(
  context: EditContext,
  id: string,
  labels: readonly string[],
): Promise<void> {
  const ranges = labels.flatMap(
    label => RangeAddress.createByWorkbook(label, context.workbook, id)?.toOrliRange() ?? [],
  )
  await context.demandRanges(id, ranges)
}

/** `former` are the ranges that the rule has had, and may leave. */
async function convert(
  context: EditContext,
  id: string,
  entered: EnteredCf,
  former: readonly string[] = [],
): Promise<CfJson> {
  await context.demandSheet(id)
  const rule = convertCfRule(entered, context.workbook, id)
  await demandLabels(context, id, [...former, ...rule.ranges])
  return rule
}

export async function buildCf(
  context: EditContext,
  id: string,
  entered: EnteredCf,
): Promise<Records> {
  const rule = await convert(context, id, { ...entered, id: entered.id || createId() })
  return [createCreateCfCommand(id, rule)]
}

/** A rule that somebody else has removed meanwhile is added as a new one, at the end. */
export async function buildChangedCf(
  context: EditContext,
  id: string,
  cfId: string,
  entered: EnteredCf,
): Promise<Records> {
  const former = await context.dataBridge.getCfJSONById(id, cfId)
  const rule = await convert(context, id, entered, former?.ranges)
  const index = await context.dataBridge.getCfIndexById(id, cfId)
  if (index < 0) return [createCreateCfCommand(id, { ...rule, cfId: createId() })]
  return [createRemoveCfCommand(id, cfId), createCreateCfCommand(id, { ...rule, cfId }, index)]
}

async function demandCf(context: EditContext, id: string, cfId: string): Promise<CfJson> {
  const rule = await context.dataBridge.getCfJSONById(id, cfId)
  demand(rule)
  return rule
}

export async function buildCfRanges(
  context: EditContext,
  id: string,
  cfId: string,
  ranges: readonly string[],
): Promise<CommandRecord> {
  const rule = await demandCf(context, id, cfId)
  await demandLabels(context, id, [...rule.ranges, ...ranges])
  return createUpdateCfRangesCommand(id, cfId, ranges)
}

/** `index` is the rule's new place, counted without the rule itself. */
export async function buildCfPlace(
  context: EditContext,
  id: string,
  cfId: string,
  index: number,
): Promise<Records> {
  const rule = await demandCf(context, id, cfId)
  await demandLabels(context, id, rule.ranges)
  return [createRemoveCfCommand(id, cfId), createCreateCfCommand(id, rule, index)]
}

export async function buildNoCf(context: EditContext, id: string, cfId: string): Promise<Records> {
  const rule = await demandCf(context, id, cfId)
  await demandLabels(context, id, rule.ranges)
  return [createRemoveCfCommand(id, cfId)]
}
