import type { NumberFormatter } from '#common/number-format/number-formatter.ts'
import type { TextFill } from '#common/number-format/section-writer.ts'
import type { RichTextValue } from '../model/style/rich-text-value.ts'
import { isGeneralFormat } from '../shared/format-code.ts'
import { valueToString } from '../shared/value-text.ts'
import type { TextOwner } from './laid-out-text.ts'

export const CellValueKind = {
  TEXT: 1,
  NUM: 2,
  BOOL: 3,
  LINK: 4,
  RICH_TEXT: 5,
} as const
export type CellValueKind = (typeof CellValueKind)[keyof typeof CellValueKind]

/** The plain form of a `CellTextDesc`, whose fields say what the letters stand for. */
export interface CellTextState {
  readonly v: string
  readonly t: CellValueKind
  readonly c: string | undefined
  readonly e: string | undefined
  readonly l: boolean
}

/** What a cell shows: worked out once, and kept until the cell changes. */
export class CellTextDesc implements TextOwner {
  static readonly Type = CellValueKind

  /** the text as it is drawn */
  v = ''
  t: CellValueKind = CellValueKind.TEXT
  /** The colour that the number format gives the text, three or six hex digits */
  c: string | undefined = undefined
  /** Where a formula links to. */
  e: string | undefined = undefined
  /** The cell shows a link: its own, or that of its formula. */
  l = false

  #laidOut: TextOwner['laidOut']
  #fill: TextFill | undefined
  #number: number | undefined
  #isGeneral = false
  #code = ''

  /**
   * Kept for the next time that the cell is drawn. Behind an accessor, as cell states hand the descriptor out as
   * plain data.
   */
  get laidOut(): TextOwner['laidOut'] {
    return this.#laidOut
  }

  set laidOut(laidOut: TextOwner['laidOut']) {
    this.#laidOut = laidOut
  }

  /** Where the text repeats a character until it is as wide as the cell */
  get fill(): TextFill | undefined {
    return this.#fill
  }

  /** The number of a cell without a format of its own: a narrow column shows fewer of its decimals. */
  get general(): number | undefined {
    return this.#isGeneral ? this.#number : undefined
  }

  /** The number that the text shows; undefined for other values */
  get number(): number | undefined {
    return this.#number
  }

  /** The number format by which the text was written. */
  get code(): string {
    return this.#code
  }

  isLink(): boolean {
    return this.l
  }

  isNumber(): boolean {
    return this.t === CellValueKind.NUM
  }

  isRichText(): boolean {
    return this.t === CellValueKind.RICH_TEXT
  }

  getText(): string {
    return this.v
  }

  getColor(): string | undefined {
    return this.c
  }

  getExtra(): string | undefined {
    return this.e
  }

  getState(): CellTextState {
    const { v, t, c, e, l } = this
    return { v, t, c, e, l }
  }

  // The text is written by one of these three, by the kind of cell (`computeCellText`).

  /** A value that the format can't show appears as it is. */
  generalRenderer(formatter: NumberFormatter, value: unknown, code: string): void {
    this.t = kindOf(value)
    this.#code = code
    try {
      const shown = formatter.format(isGeneralFormat(code) ? 'General' : code, value)
      this.v = shown.v
      this.c = shown.c || undefined
      this.#fill = shown.fill
      this.#number = typeof value === 'number' ? value : undefined
      this.#isGeneral = shown.isGeneral ?? false
    } catch {
      this.v = valueToString(value)
    }
  }

  /** For cells whose number format is text. */
  textRenderer(value: unknown): void {
    this.t = CellValueKind.TEXT
    this.v = valueToString(value)
  }

  richTextRenderer(value: RichTextValue): void {
    this.t = CellValueKind.RICH_TEXT
    this.v = value.getText()
  }
}

function kindOf(value: unknown): CellValueKind {
  if (typeof value === 'number') return CellValueKind.NUM
  return typeof value === 'boolean' ? CellValueKind.BOOL : CellValueKind.TEXT
}
