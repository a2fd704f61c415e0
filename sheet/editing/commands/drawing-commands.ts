/*
 * Makes the records for a sheet's images, charts and links, and those that let drawings follow
 * moved lines. Each maker only puts its arguments under the record's names: nothing is checked or
 * copied here, so a position or chart object stays shared with the caller. `id` is the sheet's
 * throughout, not the drawing's.
 */
import type { FeatureJson, HyperlinkJson } from '../../model/workbook/snapshot.ts'
import type { Axis } from '../../range/coord.ts'
import type { CommandMap, CommandRecord, GivenPosition } from './command-map.ts'

/**
 * Images and charts share this signature; the second argument ends up as `imageId` or `chartId`,
 * depending on the command.
 */
type Placed = (id: string, drawingId: string, position: GivenPosition) => CommandRecord

export const createInsertImageCommand: Placed = (id, imageId, position) => ({
  cmd: 'insert_image',
  id,
  imageId,
  position,
})

export const createResizeImageCommand: Placed = (id, imageId, position) => ({
  cmd: 'resize_image',
  id,
  imageId,
  position,
})

export function createRemoveImageCommand(id: string, imageId: string): CommandRecord {
  return { cmd: 'remove_image', id, imageId }
}

export function createInsertChartCommand(
  id: string,
  chartId: string,
  position: GivenPosition,
  chartObj: FeatureJson,
): CommandRecord {
  return { cmd: 'insert_chart', id, chartId, position, chartObj }
}

export function createRemoveChartCommand(id: string, chartId: string): CommandRecord {
  return { cmd: 'remove_chart', id, chartId }
}

export const createResizeChartCommand: Placed = (id, chartId, position) => ({
  cmd: 'resize_chart',
  id,
  chartId,
  position,
})

/**
 * Carries no position: a chart is placed anew by `createResizeChartCommand`.
 */
export function createAdjustChartCommand(
  id: string,
  chartId: string,
  chartObj: FeatureJson,
): CommandRecord {
  return { cmd: 'adjust_chart', id, chartId, chartObj }
}

/** `name` is that of a command of the chart. */
export function createSetChartConfigCommand(
  id: string,
  chartId: string,
  name: string,
  args: unknown,
): CommandRecord {
  return { cmd: 'set_chart_config', id, chartId, name, args }
}

/**
 * Has to run before the record that inserts the lines, as that one leaves drawings where they are.
 */
export function createModifyDrawingsByInsertCommand(
  id: string,
  type: Axis,
  index: number,
  amount: number,
): CommandRecord {
  return { cmd: 'modify_drawings_by_insert', id, type, index, amount }
}

export function createModifyDrawingsByRemoveCommand(
  id: string,
  type: Axis,
  index: number,
  amount: number,
): CommandRecord {
  return { cmd: 'modify_drawings_by_remove', id, type, index, amount }
}

/** The lines are named as in `createMoveCommand`. */
export function createModifyDrawingsByMoveCommand(
  id: string,
  type: Axis,
  start: number,
  amount1: number,
  amount2: number,
  isBackward: boolean,
): CommandRecord {
  return { cmd: 'modify_drawings_by_move', id, type, start, amount1, amount2, isBackward }
}

export function createAddHyperlinkCommand(id: string, json: HyperlinkJson): CommandRecord {
  return { cmd: 'add_internal_link', id, json }
}

export function createUpdateHyperlinkCommand(
  id: string,
  json: CommandMap['update_internal_link']['json'],
): CommandRecord {
  return { cmd: 'update_internal_link', id, json }
}

export function createRemoveInternalLinkCommand(id: string, linkId: string): CommandRecord {
  return { cmd: 'remove_internal_link', id, linkId }
}
