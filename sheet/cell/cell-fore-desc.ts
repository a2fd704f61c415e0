import type { TextFill } from '#common/number-format/section-writer.ts'
import type { CellFont } from '#office/text/cells/cell-fonts.ts'
import type { TextBlock } from '#office/text/cells/text-block.ts'
import type { ConditionalStyle } from '../model/cells/cell-properties.ts'
import type { AlignmentValues } from '../model/style/part-records.ts'
import { CELL_DEFAULTS } from '../shared/grid-look.ts'
import { type CellTextDesc, CellValueKind } from './cell-text-desc.ts'
import type { DropdownButton } from './dropdown-buttons.ts'

export type HorizontalAlignment = 'left' | 'center' | 'right'
export type VerticalAlignment = 'top' | 'middle' | 'bottom'

/** The button that folds and unfolds an item of a pivot table. */
export interface PivotFold {
  readonly collapsed: boolean
  readonly disabled: boolean
  /** The sheet runs from right to left, so the button stands at the right of its cell. */
  readonly isMirrored?: boolean
  hover?: boolean
}

interface MarkedCell {
  readonly comment?: unknown
  readonly note?: string | null | undefined
  readonly orliInvalid?: boolean | undefined
}

/** A font as table styles say it: only what they set. */
export type PartialFont = Partial<
  Pick<CellFont, 'name' | 'size' | 'bold' | 'italic' | 'strike' | 'underline' | 'color'>
>

/** What is painted over a cell's fill: its text, and the marks and buttons in its corners. */
export class CellForeDesc {
  text: TextBlock | null
  font: CellFont | null = null
  cfStyle: ConditionalStyle | null = null
  /** Of the pivot table's style. It shows where nothing else is set. */
  tableFont: PartialFont | null = null
  /** Wins over the font's own colour. Six hex digits or three, without "#". */
  fontColor: string | null = null
  underline = false
  bold = false
  valign: VerticalAlignment = CELL_DEFAULTS.V_ALIGN
  /** the colour of the mark in the corner */
  notify: string | null = null
  dropdown: DropdownButton | null = null
  fold: PivotFold | null = null
  /** levels of the pivot table */
  indent = 0
  /** degrees counterclockwise, from -90 to 90 */
  rotation = 0
  /** The sides of the cell lean as its text does. */
  leansWithCell = false
  /** A text that is too wide is drawn smaller. */
  shrinks = false
  /** The text is written as often as the cell has room for it. */
  repeats = false
  /** Below 1 for a text that would only just not fit: its letters are drawn so much narrower. */
  squeeze = 1
  /** Where the text repeats a character until it is as wide as the cell */
  fill: TextFill | null = null

  #halign: HorizontalAlignment
  #dropdownPadding = 0
  /** px */
  #styleIndent = 0

  constructor(text: TextBlock | null = null) {
    this.text = text
    this.#halign = text?.getDirection() === 'rtl' ? 'right' : 'left'
  }

  /** The text stands right after a fold button. */
  get halign(): HorizontalAlignment {
    return this.fold && !this.fold.isMirrored ? 'left' : this.#halign
  }

  set halign(halign: HorizontalAlignment) {
    this.#halign = halign
  }

  /** An indent from another side is dropped: it says nothing about the left one. */
  beginAtLeft(): void {
    if (this.#halign !== 'left') this.#styleIndent = 0
    this.#halign = 'left'
  }

  /** px at the left that the text keeps free because its style says so */
  get textIndent(): number {
    return this.halign === 'left' ? this.#styleIndent : 0
  }

  /** px at the right that the text keeps free because its style says so */
  get rightIndent(): number {
    return this.halign === 'right' ? this.#styleIndent : 0
  }

  /**
   * px at the right that the text keeps free for a button: that of `dropdown`, or else what was set. It is set for the
   * buttons of filters, which aren't part of the descriptor, as they are drawn after all texts.
   */
  get dropdownPadding(): number {
    return this.dropdown?.getPadding() ?? this.#dropdownPadding
  }

  set dropdownPadding(padding: number) {
    this.#dropdownPadding = padding
  }

  /** px at the right that the text keeps free for whatever reason */
  get rightPadding(): number {
    return this.dropdownPadding + this.rightIndent
  }

  setTextDesc(desc: CellTextDesc): void {
    if (desc.t === CellValueKind.NUM) this.#halign = 'right'
    else if (desc.t === CellValueKind.BOOL) this.#halign = 'center'
    if (desc.l && !desc.isRichText()) {
      this.underline = true
      if (!this.font?.color) this.fontColor = CELL_DEFAULTS.HYPER_LINK_COLOR
    }
    if (desc.c) this.fontColor = desc.c
    this.fill = desc.fill ?? null
  }

  /** One mark for all: a comment counts most, a value that breaks a rule least. */
  setNotifyByMeta({ comment, note, orliInvalid }: MarkedCell): void {
    if (comment) this.notify = CELL_DEFAULTS.COMMENT_COLOR
    else if (note) this.notify = CELL_DEFAULTS.NOTE_COLOR
    else if (orliInvalid) this.notify = CELL_DEFAULTS.VALIDATION_COLOR
  }

  setAlignmentStyle({
    halign,
    valign,
    indent,
    rotation,
    shrinks,
    repeats,
  }: Pick<AlignmentValues, 'halign' | 'valign'> & Partial<AlignmentValues>): void {
    this.#styleIndent = (indent ?? 0) * CELL_DEFAULTS.INDENT
    // Letters that stand below each other are centred.
    if (rotation === 'stacked') this.#halign = 'center'
    else this.rotation = rotation ?? 0
    this.shrinks = shrinks ?? false
    this.repeats = repeats ?? false
    if (halign) this.#halign = halign
    if (valign) this.valign = valign
  }
}
