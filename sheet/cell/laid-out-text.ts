import type { NeededScripts } from '#common/text/characters/script-rules.ts'
import type { TextDirection } from '#common/text/characters/text-direction.ts'
import type { CellFont, CellFontOptions } from '#office/text/cells/cell-fonts.ts'
import { type CellRoom, layoutCellText } from '#office/text/cells/cell-text.ts'
import type { RichCellText } from '#office/text/cells/rich-cell-text.ts'
import type { TextBlock } from '#office/text/cells/text-block.ts'
import { onPageFontsChange } from '#office/text/measuring/page-fonts.ts'

/** All that the lines of a text depend on */
interface LayoutSettings {
  readonly font: CellFont
  readonly isBold: boolean
  readonly isItalic: boolean
  readonly direction: TextDirection
  readonly width: number | undefined
  readonly height: number | undefined
  readonly longest: number | undefined
  readonly fontsVersion: number
}

/** Belongs to one text, and holds for these settings alone. */
interface LaidOutText extends LayoutSettings {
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

/** The workbook in whose cells the texts stand */
interface TextHome {
  readonly scripts: NeededScripts
}

/** More texts than a few screens show. */
const keptCount = 20_000

/** The owners whose texts are kept, in a ring: a new one takes the place of the oldest. */
class KeptTexts {
  readonly #owners: TextOwner[] = []
  #next = 0

  add(owner: TextOwner): void {
    const oldest = this.#owners[this.#next]
    if (oldest) oldest.laidOut = undefined
    this.#owners[this.#next] = owner
    this.#next = (this.#next + 1) % keptCount
  }
}

/** Laid-out texts go when their workbook does. */
const keptByWorkbook = new WeakMap<object, KeptTexts>()

/** Counts the changes of the page's fonts: what was laid out before the last one is stale. */
let fontsVersion = 0
let followsFonts = false

/** Lays the text out, or gives what an earlier call with the same settings did. */
export function layoutOwnText(
  workbook: TextHome,
  owner: TextOwner,
  value: string | RichCellText,
  { font, forceBold: isBold = false, forceItalic: isItalic = false }: CellFontOptions,
  direction: TextDirection,
  { width, height, longest }: OwnRoom = {},
): TextBlock {
  const settings: LayoutSettings = {
    font,
    isBold,
    isItalic,
    direction,
    width,
    height,
    longest,
    fontsVersion,
  }
  const known = owner.laidOut
  if (known && hasSettings(known, settings)) return known.block
  const fontOptions = { font, forceBold: isBold, forceItalic: isItalic }
  const block = layoutCellText(value, fontOptions, workbook.scripts.rules, direction, {
    width,
    height,
  })
  if (!known) findKeptTexts(workbook).add(owner)
  owner.laidOut = { ...settings, block }
  return block
}

/** A record instead of a list, so that the compiler reports a missing one */
const allSettings: Readonly<Record<keyof LayoutSettings, true>> = {
  font: true,
  isBold: true,
  isItalic: true,
  direction: true,
  width: true,
  height: true,
  longest: true,
  fontsVersion: true,
}
/** Listed once, as each cell that is drawn goes through them */
const settingNames = Object.keys(allSettings) as (keyof LayoutSettings)[]

function hasSettings(known: LayoutSettings, wanted: LayoutSettings): boolean {
  return settingNames.every(name => known[name] === wanted[name])
}

function findKeptTexts(workbook: object): KeptTexts {
  if (!followsFonts) onPageFontsChange(() => fontsVersion++)
  followsFonts = true
  let kept = keptByWorkbook.get(workbook)
  if (!kept) {
    kept = new KeptTexts()
    keptByWorkbook.set(workbook, kept)
  }
  return kept
}
