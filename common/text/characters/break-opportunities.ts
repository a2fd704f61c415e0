import { isPrintableAscii, mayBreakAsciiPair } from './ascii-pairs.ts'
import {
  isAsciiDigit,
  isAsciiSpace,
  isIdeographicSpace,
  needsUnicodeBreaker,
} from './code-units.ts'
import type { IcuLineBreaker } from './icu-line-breaker.ts'
import { mayBreakLatinPair } from './latin-pairs.ts'
import type { ScriptRules } from './script-rules.ts'

/** Where a line may end around spaces. */
export type BreakSpaceType =
  'before_every_spaces' | 'before_space_run' | 'after_space_run' | 'after_every_spaces'

export const defaultBreakSpaceType: BreakSpaceType = 'after_every_spaces'

const hyphen = 0x2d

export interface BreakOptions {
  readonly scripts: ScriptRules | undefined
  readonly breakSpaceType?: BreakSpaceType
}

/** Finds where the lines of one text may end. */
export class BreakOpportunityIterator {
  readonly #text: string
  readonly #breakSpaceType: BreakSpaceType
  readonly #scripts: ScriptRules | undefined
  #unicodeBreaker: IcuLineBreaker | undefined

  constructor(text: string, { scripts, breakSpaceType = defaultBreakSpaceType }: BreakOptions) {
    this.#text = text
    this.#scripts = scripts
    this.#breakSpaceType = breakSpaceType
  }

  getBreakSpaceType(): BreakSpaceType {
    return this.#breakSpaceType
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
    let unicodeBreak = -1
    let previous = text.charCodeAt(pos)
    for (let offset = pos + 1; offset < length; offset++) {
      const before = previous
      const unit = text.charCodeAt(offset)
      previous = unit
      const isAfterSpace = isAsciiSpace(before)

      // Spaces follow the chosen type alone: no other rule breaks right after one.
      if (spaceType === 'after_every_spaces') {
        if (isAfterSpace || isIdeographicSpace(before)) return offset
        if (isAsciiSpace(unit) || isIdeographicSpace(unit)) return offset + 1
      } else if (spaceType === 'after_space_run') {
        if (isAfterSpace) {
          if (!isAsciiSpace(unit)) return offset
          continue
        }
      } else if (spaceType === 'before_space_run') {
        if (isAsciiSpace(unit)) {
          if (!isAfterSpace) return offset
          continue
        }
      } else if (isAsciiSpace(unit) || isIdeographicSpace(unit)) {
        return offset
      }

      if (before === hyphen && isAsciiDigit(unit)) {
        // "ABCD-1234" may break after the hyphen, a minus sign stays with its number.
        if (offset > 1 && isAsciiLetterOrDigit(text.charCodeAt(offset - 2))) return offset
      } else if (isPrintableAscii(before) && isPrintableAscii(unit)) {
        if (mayBreakAsciiPair(before, unit)) return offset
      } else if (needsUnicodeBreaker(unit) || needsUnicodeBreaker(before)) {
        if (isAfterSpace) continue
        const mayBreak = mayBreakLatinPair(text, offset)
        if (mayBreak) return offset
        if (mayBreak === undefined) {
          if (unicodeBreak < offset) {
            unicodeBreak = this.ensureIcuLineBreaker()?.next(offset - 1)?.position ?? -1
          }
          if (unicodeBreak === offset) return offset
        }
      }
    }
    return length
  }
}

function isAsciiLetterOrDigit(unit: number): boolean {
  const lowerCase = unit | 0x20
  return isAsciiDigit(unit) || (lowerCase >= 0x61 && lowerCase <= 0x7a)
}
