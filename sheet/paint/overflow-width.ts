import type { TextBlock } from '#office/text/cells/text-block.ts'
import type { CellForeDesc, HorizontalAlignment } from '../cell/cell-fore-desc.ts'
import { pivotIndentWidth } from '../cell/pivot-indent.ts'
import { inset } from './place-text.ts'

/** px that a cell keeps free on both sides of its text together */
const insets = 2 * inset

/** px by which a text reaches out of its cell, as seen on the screen */
export interface Overflow {
  readonly left: number
  readonly right: number
}

const none: Overflow = { left: 0, right: 0 }

export function getOverflowWidth(
  cellWidth: number,
  text: TextBlock,
  halign: HorizontalAlignment,
  indent: number,
): Overflow {
  const excess = text.getWidth() + indent - cellWidth + insets
  if (excess <= 0) return none
  if (halign === 'right') return { left: excess, right: 0 }
  if (halign === 'center') return { left: excess / 2, right: excess / 2 }
  return { left: 0, right: excess }
}

/** px on the side where the text begins */
export const indentOf = (fore: CellForeDesc): number => pivotIndentWidth(fore) + fore.rightIndent
