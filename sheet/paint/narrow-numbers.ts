import { roundGeneral, shortenToExponent } from '#common/number-format/general-format.ts'
import { toCanvasFont } from '#office/text/cells/cell-fonts.ts'
import { layoutCellText } from '#office/text/cells/cell-text.ts'
import type { TextBlock } from '#office/text/cells/text-block.ts'
import { measureTextWidth } from '#office/text/measuring/text-width.ts'
import type { CellTextDesc } from '../cell/cell-text-desc.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import type { DrawnText } from './layout-cell.ts'
import { listShorterFormats } from './shorter-dates.ts'

/*
 * A number that is cut off reads as another number, so something shorter stands in a cell that is too
 * narrow for it.
 */

/** The most "#" that fill a cell: a merged one may be as wide as the sheet. */
const mostSigns = 255

/** By the original text, the shorter one for the width that was asked for last. */
type Shortened = WeakMap<TextBlock, { readonly room: number; readonly block: TextBlock | null }>

// One for each way to shorten: a render tries them in turn, each with a width of its own.
const rounded: Shortened = new WeakMap()
const narrowed: Shortened = new WeakMap()
const replaced: Shortened = new WeakMap()

/** With as many decimals as fit into `room` px; null where the number's format says how many it has. */
export function roundToWidth(sheet: Sheet, text: DrawnText, room: number): TextBlock | null {
  return roundInto(rounded, sheet, text, room)
}

/** Like `roundToWidth`, where the digits will be drawn narrower. */
export function roundToNarrow(sheet: Sheet, text: DrawnText, room: number): TextBlock | null {
  return roundInto(narrowed, sheet, text, room)
}

function roundInto(
  known: Shortened,
  sheet: Sheet,
  text: DrawnText,
  room: number,
): TextBlock | null {
  const { general } = text.desc
  if (general === undefined) return null
  return remember(known, text.block, room, () =>
    findFitting(sheet, roundGeneral(general, decimalSymbol(sheet)), text.block, room),
  )
}

/** As a power of ten or in a shorter form of the same date, or else number signs all over the cell. */
export function shortenToWidth(sheet: Sheet, text: DrawnText, room: number): TextBlock | null {
  return remember(
    replaced,
    text.block,
    room,
    () =>
      findFitting(sheet, listShorter(sheet, text.desc), text.block, room) ??
      fillWithSigns(sheet, text.block, room),
  )
}

function listShorter(sheet: Sheet, { general, code, number }: CellTextDesc): Iterable<string> {
  if (general !== undefined) return shortenToExponent(general, decimalSymbol(sheet))
  const locale = sheet.getWorkbook().getLocale()
  const codes = number === undefined ? [] : listShorterFormats(code, locale.getData().short_date)
  return codes.map(shorter => locale.getSSF().format(shorter, number).v)
}

function remember(
  known: Shortened,
  text: TextBlock,
  room: number,
  shorten: () => TextBlock | null,
): TextBlock | null {
  const last = known.get(text)
  if (last?.room === room) return last.block
  const block = shorten()
  known.set(text, { room, block })
  return block
}

function decimalSymbol(sheet: Sheet): string {
  return sheet.getWorkbook().getLocale().getSSF().getLocaleData().DEC
}

function findFitting(
  sheet: Sheet,
  texts: Iterable<string>,
  like: TextBlock,
  room: number,
): TextBlock | null {
  for (const text of texts) {
    if (measureLike(like, text) <= room) return layoutLike(sheet, like, text)
  }
  return null
}

function fillWithSigns(sheet: Sheet, like: TextBlock, room: number): TextBlock | null {
  const count = Math.max(1, Math.floor(room / measureLike(like, '#')))
  return layoutLike(sheet, like, '#'.repeat(Math.min(count, mostSigns)))
}

function measureLike(like: TextBlock, text: string): number {
  const font = fontOf(like)
  return font ? Math.ceil(measureTextWidth(text, toCanvasFont(font))) : 0
}

function layoutLike(sheet: Sheet, like: TextBlock, text: string): TextBlock | null {
  const font = fontOf(like)
  const { scripts } = sheet.getWorkbook()
  return font && layoutCellText(text, { font }, scripts.rules, like.getDirection())
}

function fontOf(text: TextBlock) {
  const [line] = text
  return line?.fragments[0]?.getFont() ?? null
}
