import type { CellFont, CellFontOptions } from '#office/text/cells/cell-fonts.ts'
import { type CellRoom, layoutCellText, type RichCellText } from '#office/text/cells/cell-text.ts'
import type { TextBlock } from '#office/text/cells/text-block.ts'
import type { TextDirection } from '#office/text/characters/text-direction.ts'
import { onPageFontsChange } from '#office/text/measuring/page-fonts.ts'

/** Belongs to one text, and holds for these settings alone. */
interface LaidOutText {
  readonly font: CellFont
  readonly isBold: boolean
  readonly isItalic: boolean
  readonly direction: TextDirection
  readonly width: number | undefined
  readonly height: number | undefined
  readonly longest: number | undefined
  readonly block: TextBlock
}

interface OwnRoom extends CellRoom {
  /** letters after which the text was cut; undefined for a whole one */
  readonly longest?: number | undefined
}

/** Whoever has a text that is drawn again and again. */
export interface TextOwner {
  laidOut: LaidOutText | undefined
}

/** More texts than a few screens show. */
const keptCount = 20_000
/** The owners whose texts are kept, in a ring: a new one takes the place of the oldest. */
const owners: (TextOwner | undefined)[] = []
let next = 0
let followsFonts = false

/** Lays the text out, or gives what an earlier call with the same settings did. */
export function layoutOwnText(
  owner: TextOwner,
  value: string | RichCellText,
  { font, forceBold: isBold = false, forceItalic: isItalic = false }: CellFontOptions,
  direction: TextDirection,
  { width, height, longest }: OwnRoom = {},
): TextBlock {
  const known = owner.laidOut
  if (
    known &&
    known.font === font &&
    known.isBold === isBold &&
    known.isItalic === isItalic &&
    known.direction === direction &&
    known.width === width &&
    known.height === height &&
    known.longest === longest
  ) {
    return known.block
  }
  const fontOptions = { font, forceBold: isBold, forceItalic: isItalic }
  const block = layoutCellText(value, fontOptions, direction, { width, height })
  if (!known) keep(owner)
  owner.laidOut = { font, isBold, isItalic, direction, width, height, longest, block }
  return block
}

function keep(owner: TextOwner): void {
  if (!followsFonts) onPageFontsChange(forgetAll)
  followsFonts = true
  const oldest = owners[next]
  if (oldest) oldest.laidOut = undefined
  owners[next] = owner
  next = (next + 1) % keptCount
}

function forgetAll(): void {
  for (const owner of owners) if (owner) owner.laidOut = undefined
  owners.length = 0
  next = 0
}
