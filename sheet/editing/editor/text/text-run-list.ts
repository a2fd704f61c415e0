import type { FontRecord, FontValues } from '../../../model/style/part-records.ts'
import { createFontFrom, mergeRuns } from '../../../model/style/rich-text.ts'
import { areFontsEqual, RichTextValue } from '../../../model/style/rich-text-value.ts'
import { cleanInputText } from '../../../shared/input-text.ts'
import type { TextRange } from '../../../shared/text-selection.ts'

/** A piece of what is being typed. Without a style it looks as its cell does. */
export interface TextRun {
  readonly text: string
  readonly style: FontRecord | null
  /** The CSS class of the element that shows the run */
  readonly className?: string
}

export type FontFlag = 'bold' | 'italic' | 'underline' | 'strike'

/** A cell's text while it is edited. Never changes: every edit gives a new list. */
export class TextRunList {
  readonly texts: readonly TextRun[]
  /** The cell's own font */
  readonly defaultStyle: FontRecord | null

  constructor(texts: readonly TextRun[] = [], defaultStyle: FontRecord | null = null) {
    this.texts = texts
    this.defaultStyle = defaultStyle
  }

  static fromValue(
    value: string | RichTextValue,
    defaultStyle: FontRecord | null = null,
  ): TextRunList {
    const runs =
      value instanceof RichTextValue
        ? value.v.map(({ tx, s }) => ({ text: tx, style: s?.clone() ?? null }))
        : [{ text: value, style: null }]
    return new TextRunList(
      runs.filter(run => run.text !== ''),
      defaultStyle,
    )
  }

  getPlainText(): string {
    return this.texts.map(run => run.text).join('')
  }

  /** The text takes the place of the range, and the look of what stands before it. */
  replace({ start, end }: TextRange, text: string): TextRunList {
    const [before, after] = [this.#slice(0, start), this.#slice(end)]
    const style = (before.at(-1) ?? after[0])?.style ?? null
    return this.#with([...before, { text, style }, ...after])
  }

  insert(text: string, offset: number): TextRunList {
    return this.replace({ start: offset, end: offset }, text)
  }

  setStyle({ start, end }: TextRange, font: Partial<FontValues>): TextRunList {
    const styled = this.#slice(start, end).map(run => ({
      ...run,
      style: createFontFrom(run.style ?? this.defaultStyle, font),
    }))
    return this.#with([...this.#slice(0, start), ...styled, ...this.#slice(end)])
  }

  /** What a letter typed there looks like */
  getStyleAt(offset: number): FontRecord | null {
    const run = this.#slice(0, offset).at(-1) ?? this.texts[0]
    return run?.style ?? this.defaultStyle
  }

  /** Whether all of the range has it. A range without a length asks for the run around it; between two runs the answer is no. */
  isStyleActive(flag: FontFlag, { start, end }: TextRange): boolean {
    let at = 0
    const touched = this.texts.filter(({ text }) => {
      const from = at
      at += text.length
      return at > start && from < end
    })
    return touched.length > 0 && touched.every(run => (run.style ?? this.defaultStyle)?.[flag])
  }

  /** What the cell is to hold: rich text only where a part looks different from the cell. */
  getFinalValue(): string | RichTextValue {
    const runs = this.texts.map(({ text, style }) => ({
      tx: cleanInputText(text),
      s: style,
    }))
    const text = runs.map(run => run.tx).join('')
    if (runs.every(run => run.s === null)) return text
    const base = createFontFrom(this.defaultStyle, {})
    const filled = runs.map(({ tx, s }) => ({ tx, s: s ? completeFont(s, base) : base.clone() }))
    mergeRuns(filled, 'tx', 's')
    const isPlain =
      filled.length === 0 || (filled.length === 1 && areFontsEqual(filled[0]!.s, base))
    return isPlain ? text : new RichTextValue(filled)
  }

  #with(runs: readonly TextRun[]): TextRunList {
    const merged = runs.filter(run => run.text !== '').map(({ text, style }) => ({ text, style }))
    mergeRuns(merged, 'text', 'style')
    return new TextRunList(merged, this.defaultStyle)
  }

  #slice(start: number, end = Number.POSITIVE_INFINITY): TextRun[] {
    let at = 0
    return this.texts.flatMap(run => {
      const text = run.text.slice(Math.max(start - at, 0), Math.max(end - at, 0))
      at += run.text.length
      return text === '' ? [] : { ...run, text }
    })
  }
}

/** Name, size and colour come from the cell where a run has none. A flag that isn't set is off. */
function completeFont(font: FontRecord, base: FontRecord): FontRecord {
  const { bold, italic, underline, strike, rise } = font
  return createFontFrom(base, { ...font.toJSON(), bold, italic, underline, strike, rise })
}
