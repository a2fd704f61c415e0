/*
 * Puts an image where another image or a chart was, as a removal followed by an insertion that run
 * only if the sheet's protection allows them.
 */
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
  sheetId: string,
  oldImageId: string,
  newImageId: string,
  position: GivenPosition,
): Promise<Records> {
  await context.demandSheet(sheetId)
  await context.demandSheetRights([sheetId])
  return [
    createRemoveImageCommand(sheetId, oldImageId),
    createInsertImageCommand(sheetId, newImageId, position),
  ]
}

export async function buildChartAsImage(
  context: EditContext,
  sheetId: string,
  chartId: string,
  imageId: string,
): Promise<Records> {
  // Read before any command runs, while the chart still has a position to give to the image.
  // Without one the edit is refused before the person is asked about protection.
  const position = await context.dataBridge.getChartPosition(sheetId, chartId)
  demand(position)
  await context.demandSheetRights([sheetId])
  return [
    createRemoveChartCommand(sheetId, chartId),
    createInsertImageCommand(sheetId, imageId, { ...position }),
  ]
}
