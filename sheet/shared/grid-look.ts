import { SheetConstants } from './constants.ts'

/** Of the small signs on buttons, headers and cells */
export const SIGN_COLOR = '#56585A'

/** How a cell looks that says nothing else. Fills, lines and marks are CSS colours, fonts six hex digits. */
export const CELL_DEFAULTS = {
  FILL_COLOR: `#${SheetConstants.DEFAULT_FILL_COLOR}`,
  /** of the grid lines */
  BORDER_COLOR: 'rgba(0, 0, 0, 0.1)',
  COMMENT_COLOR: '#FFBF00',
  NOTE_COLOR: SIGN_COLOR,
  VALIDATION_COLOR: '#F2616D',
  /** points */
  FONT_SIZE: SheetConstants.DEFAULT_FONT_SIZE,
  FONT_NAME: SheetConstants.DEFAULT_FONT_NAME,
  FONT_COLOR: SheetConstants.DEFAULT_FONT_COLOR,
  V_ALIGN: 'middle',
  INDENT: SheetConstants.INDENT,
  HYPER_LINK_COLOR: SheetConstants.HYPER_LINK_COLOR,
} as const

interface HeaderFills {
  readonly fill: string
  /** Of lines that are selected, wholly or in part. */
  readonly select: string
}

export interface HeaderColors {
  readonly font: string
  readonly normal: HeaderFills
  /** Of lines that the sheet's filter reaches. */
  readonly filter: HeaderFills
}

export const HEADER_SELECT_FILL = '#F6F8FA'

export const HEADER_COLORS_LIGHT: HeaderColors = {
  font: '#63A68C',
  normal: { fill: '#FFFFFF', select: HEADER_SELECT_FILL },
  filter: { fill: '#EAF7F2', select: '#D2F0E4' },
}

/** While a filter view is shown. */
export const HEADER_COLORS_DARK: HeaderColors = {
  font: '#FFFFFF',
  normal: { fill: '#66686A', select: '#383A3C' },
  filter: { fill: '#7D7D7D', select: '#212121' },
}

export const FREEZE_BAR_COLOR = 'rgba(0, 0, 0, 0.1)'

/** RGB triplets for the references of a formula, which take them in turns. */
export const PEER_COLORS = [
  '0, 172, 229',
  '242, 182, 0',
  '51, 128, 204',
  '250, 145, 25',
  '163, 108, 217',
  '18, 178, 178',
  '242, 121, 141',
  '98, 179, 18',
] as const
