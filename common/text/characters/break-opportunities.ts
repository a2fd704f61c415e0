import { isPrintableAscii, mayBreakAsciiPair } from './ascii-pairs.ts'
import { isAnySpace, isAsciiDigit, isAsciiSpace, needsUnicodeBreaker } from './code-units.ts'
import type { IcuLineBreaker } from './icu-line-breaker.ts'
import { mayBreakLatinPair } from './latin-pairs.ts'
import type { ScriptRules } from './script-rules.ts'

/** Where a line may end at several spaces in a row: before or after each of them, or only before the first or after the last. */
export type BreakSpaceType =
  'before_every_spaces' | 'before_space_run' | 'after_space_run' | 'after_every_spaces'

export const defaultBreakSpaceType: BreakSpaceType = 'after_every_spaces'

const hyphen = 0x2d

export interface BreakOptions {
  readonly scripts: ScriptRules | undefined
  readonly breakSpaceType?: BreakSpaceType
  /** Korean words stay whole, as those of other alphabets do. */
  readonly keepsKoreanWords?: boolean
}

/** Finds where the lines of one text may end. */
export class BreakOpportunityIterator {
  readonly #text: string
  readonly #breakSpaceType: BreakSpaceType
  readonly #scripts: ScriptRules | undefined
  readonly #keepsKoreanWords: boolean
  #unicodeBreaker: IcuLineBreaker | undefined

  constructor(text: string, options: BreakOptions) {
    const { scripts, breakSpaceType = defaultBreakSpaceType, keepsKoreanWords = false } = options
    this.#keepsKoreanWords = keepsKoreanWords
    this.#text = text
    this.#scripts = scripts
    this.#breakSpaceType = breakSpaceType
  }

  /** One for all questions, and only for a text that needs it. Undefined without rules. */
  ensureIcuLineBreaker(): IcuLineBreaker | undefined {
    this.#unicodeBreaker ??= this.#scripts?.createLineBreaker(this.#text)
    return this.#unicodeBreaker
  }

  /** The first opportunity after `pos`, at the latest the text's end; −1 from outside the text. */
  next(pos: number): number {
    const text = this.#text
    const { length } = text
    if (!(pos >= 0 && pos < length)) return -1
    const spaceType = this.#breakSpaceType
    let before = text.charCodeAt(pos)
    for (let offset = pos + 1; offset < length; offset++) {
      const after = text.charCodeAt(offset)
      const isAtSpace = isAnySpace(before) || isAnySpace(after)
      const mayBreak = isAtSpace ? mayBreakAtSpace(spaceType, before, after) : undefined
      if (mayBreak ?? this.#mayBreakInWord(before, after, offset)) return offset
      before = after
    }
    return length
  }

  #mayBreakInWord(before: number, after: number, offset: number): boolean {
    const text = this.#text
    // "ABCD-1234" may break after the hyphen, a minus sign stays with its number.
    if (before === hyphen && isAsciiDigit(after)) {
      return offset > 1 && isAsciiLetterOrDigit(text.charCodeAt(offset - 2))
    }
    if (isPrintableAscii(before) && isPrintableAscii(after)) return mayBreakAsciiPair(before, after)
    if (!needsUnicodeBreaker(after) && !needsUnicodeBreaker(before)) return false
    if (isAsciiSpace(before)) return false
    if (this.#keepsKoreanWords && isInKoreanWord(before) && isInKoreanWord(after)) return false
    return (
      mayBreakLatinPair(text, offset) ??
      this.ensureIcuLineBreaker()?.next(offset - 1)?.position === offset
    )
  }
}

/** Undefined where no space decides: then the letters do. Ideographic spaces belong to no run. */
function mayBreakAtSpace(type: BreakSpaceType, before: number, after: number): boolean | undefined {
  switch (type) {
    case 'after_every_spaces':
      return isAnySpace(before) || (isAnySpace(after) ? false : undefined)
    case 'after_space_run':
      return isAsciiSpace(before) ? !isAsciiSpace(after) : undefined
    case 'before_space_run':
      return isAsciiSpace(after) ? !isAsciiSpace(before) : undefined
    case 'before_every_spaces':
      return isAnySpace(after) || undefined
  }
}

/** Digits and Latin letters count, too: numbers and foreign names get Korean endings, as in "2024년". */
function isInKoreanWord(unit: number): boolean {
  return (unit >= 0xac00 && unit <= 0xd7a3) || isAsciiLetterOrDigit(unit)
}

function isAsciiLetterOrDigit(unit: number): boolean {
  const lowerCase = unit | 0x20
  return isAsciiDigit(unit) || (lowerCase >= 0x61 && lowerCase <= 0x7a)
}
