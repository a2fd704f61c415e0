/*
 * Builds the commands that put a link on a cell or take links off ranges. Both ways of adding one
 * work out a location first, from typed text or from a sheet and range, and then share
 * buildLinkedCell, which compares with the link and style that the cell has. A link and the value
 * of its cell are separate records, so either can change without the other. Removal goes over the
 * visible cells and gathers link records and new values side by side.
 */
import { isSafeLink } from '#common/markup/safe-url.ts'
import { isAppLink } from '../../model/plugin/link-address.ts'
import { isRichTextJSON, normalizeRichText } from '../../model/style/rich-text.ts'
import { RichTextValue } from '../../model/style/rich-text-value.ts'
import type { HyperlinkJson } from '../../model/workbook/snapshot.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { SheetConstants } from '../../shared/constants.ts'
import { createId } from '../../shared/create-id.ts'
import { isMailAddress } from '../../shared/url-text.ts'
import { toSheetPrefix } from '../../syntax/labels.ts'
import { createFormatCommand, createValueCommand } from '../commands/cell-commands.ts'
import type { CellEntry, CommandRecord } from '../commands/command-record.ts'
import {
  createAddHyperlinkCommand,
  createRemoveInternalLinkCommand,
  createUpdateHyperlinkCommand,
} from '../commands/drawing-commands.ts'
import type { EditContext } from './edit-context.ts'
import type { Records } from './records.ts'
import { demand } from './refusal.ts'
import { readVisibleCells } from './visible-cells.ts'

/** Completes what a person typed: "example.com" becomes "http://example.com". Refuses what would run a script. */
function completeLocation(typed: string): string {
  if (isMailAddress(typed)) return `mailto:${typed}`
  const isOwn = isAppLink(typed)
  // Elsewhere in it "://" belongs to another address, as in "example.com/?next=https://example.org".
  const isComplete = isOwn || /^(?:mailto:|[^/?#]*:\/\/)/i.test(typed)
  // Whatever has neither "mailto:" nor a scheme before its first slash, question mark or hash gets
  // the prefix.
  const location = isComplete ? typed : `http://${typed}`
  // Tests the completed location, as that is what the link will hold. A refusal here ends the edit
  // before any record is made.
  demand(isOwn || isSafeLink(location))
  return location
}

/** Without `setValue` the cell keeps what it holds. */
export async function buildLink(
  context: EditContext,
  id: string,
  row: number,
  col: number,
  display: string | null | undefined,
  typed: string,
  setValue = true,
): Promise<Records> {
  const link = { row, col, display: display || typed, location: completeLocation(typed) }
  return buildLinkedCell(context, id, link, setValue)
}

/** To a place of the workbook itself */
export async function buildInternalLink(
  context: EditContext,
  id: string,
  row: number,
  col: number,
  display: string,
  target: { readonly sheetId: string; readonly range: string },
  setValue = true,
): Promise<Records> {
  const name = context.workbook.getSheetById(target.sheetId)?.getName()
  // Refuses a target sheet that the workbook does not have, as the location is built from its
  // name.
  demand(name)
  const location = toSheetPrefix(name) + target.range
  return buildLinkedCell(context, id, { row, col, display, location }, setValue)
}

async function buildLinkedCell(
  context: EditContext,
  id: string,
  { row, col, display, location }: Omit<HyperlinkJson, 'id'>,
  setValue: boolean,
): Promise<Records> {
  await context.demandSheet(id)
  demand(row >= 0 && col >= 0)
  await context.demandCells(id, [[row, col]])
  const cell = { row, col }
  // Asked for a single cell, the bridge answers with rows of cells. The defaults turn a missing
  // row or cell into null.
  const [[style = null] = []] = await context.dataBridge.getRangeStyle(id, cell, cell)
  const [[link = null] = []] = await context.dataBridge.getRangeHyperlink(id, cell, cell)
  const records: CommandRecord[] = []
  // A link's text such as "12" would be shown by the number format that the cell had before.
  if (setValue && style?.nf.fc) {
    records.push(createFormatCommand(id, [[row, col, null]], true, 'applyLink'))
  }
  // Follows the reset of the number format in the list, so the text meets a cell without the old
  // format.
  if (setValue) records.push(createValueCommand(id, [[row, col, display]], 'applyLink'))
  // A cell has one link at most here: an existing one keeps its id and is updated, and only if the
  // location differs.
  if (!link) {
    records.push(createAddHyperlinkCommand(id, { id: createId(), row, col, display, location }))
  } else if (link.location !== location) {
    records.push(createUpdateHyperlinkCommand(id, { id: link.id, display, location }))
  }
  return records
}

/** A rich text without the look of a link; undefined for other values. */
function withoutLinkLook(value: unknown): RichTextValue | undefined {
  if (!isRichTextJSON(value)) return undefined
  const text = RichTextValue.fromJSON(value)
  for (const { s: font } of text.v) {
    if (font?.underline) font.underline = null
    // Only the link colour goes, in upper or lower case, so a colour chosen for the text stays.
    // The fonts are changed in place on the parsed copy, not on the JSON of the cell.
    if (font?.color?.toUpperCase() === SheetConstants.HYPER_LINK_COLOR) font.color = null
  }
  return normalizeRichText(text)
}

export async function buildNoLink(
  context: EditContext,
  id: string,
  ranges: readonly SheetRange[],
): Promise<Records> {
  await context.demandSheet(id)
  demand(ranges.length > 0)
  await context.demandRanges(id, ranges)
  const records: CommandRecord[] = []
  const changes: CellEntry[] = []
  const cells = await readVisibleCells(context, id, ranges, ['v', 'link', 'renderDesc'])
  for (const { row, col, v, link, renderDesc } of cells) {
    // Stays undefined for a value that is no rich text, which leaves the cell to the next branch.
    const plain = renderDesc?.l ? withoutLinkLook(v) : undefined
    if (plain) changes.push([row, col, plain])
    // A formula that links is replaced by its result.
    else if (renderDesc?.e) changes.push([row, col, renderDesc.v])
    // Does not depend on the branches above: a cell can lose its link and keep its value, or the
    // other way round.
    if (link) records.push(createRemoveInternalLinkCommand(id, link.id))
  }
  return changes.length > 0 ? [...records, createValueCommand(id, changes, 'removeLink')] : records
}
