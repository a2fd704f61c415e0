import type { CellFont } from '#office/text/cells/cell-fonts.ts'
import type { TextFragment } from '#office/text/cells/text-block.ts'
import type { CellForeDesc } from '../cell/cell-fore-desc.ts'
import { CELL_DEFAULTS } from '../shared/grid-look.ts'

/** The font that a piece of text is painted in, with nothing left open. */
export interface FinalCellFont {
  readonly name: string
  /** points */
  readonly size: number
  readonly bold: boolean
  readonly italic: boolean
  readonly strike: boolean
  readonly underline: boolean
  /** a CSS colour */
  readonly color: string
  /** points above the line */
  readonly rise: number
}

/** Of fonts that nothing is laid over, which are nearly all. Fonts never change. */
const plainFonts = new WeakMap<CellFont, FinalCellFont>()

/** The text's own font, or else the cell's, with all that is laid over it. */
export function finalCellFont(fore: CellForeDesc, fragment: TextFragment): FinalCellFont {
  const base = fragment.getFont() ?? fore.font
  const isPlain =
    !fore.cfStyle && !fore.tableFont && !fore.fontColor && !fore.bold && !fore.underline
  if (!isPlain || !base) return combineFonts(fore, base)
  let font = plainFonts.get(base)
  if (!font) {
    font = combineFonts(fore, base)
    plainFonts.set(base, font)
  }
  return font
}

function combineFonts(fore: CellForeDesc, base: CellFont | null): FinalCellFont {
  const { cfStyle, tableFont } = fore
  const color =
    cfStyle?.color || fore.fontColor || base?.color || tableFont?.color || CELL_DEFAULTS.FONT_COLOR
  return {
    name: base?.name || CELL_DEFAULTS.FONT_NAME,
    size: base?.size || CELL_DEFAULTS.FONT_SIZE,
    bold: Boolean(base?.bold || cfStyle?.bold || fore.bold || tableFont?.bold),
    italic: Boolean(base?.italic || cfStyle?.italic),
    strike: Boolean(base?.strike || cfStyle?.strike),
    underline: Boolean(base?.underline || cfStyle?.underline || fore.underline),
    color: `#${color}`,
    rise: base?.rise ?? 0,
  }
}
