import type { GivenPosition } from '../commands/command-map.ts'
import {
  createInsertImageCommand,
  createRemoveChartCommand,
  createRemoveImageCommand,
} from '../commands/drawing-commands.ts'
import type { EditContext } from './edit-context.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'

export async function buildReplacedImage(
  context: EditContext,
  id: string,
  oldId: string,
  imageId: string,
  position: GivenPosition,
): Promise<Records> {
  await context.demandSheet(id)
  await context.demandSheetRights([id])
  return [createRemoveImageCommand(id, oldId), createInsertImageCommand(id, imageId, position)]
}

export async function buildChartAsImage(
  context: EditContext,
  id: string,
  chartId: string,
  imageId: string,
): Promise<Records> {
  const position = await context.dataBridge.getChartPosition(id, chartId)
  demand(position)
  await context.demandSheetRights([id])
  return [
    createRemoveChartCommand(id, chartId),
    createInsertImageCommand(id, imageId, { ...position }),
  ]
}
