import { rightToLeftLetter } from '../text/characters/right-to-left-letters.ts'

const letter = /[\p{L}\p{M}\p{N}]/u
const overLetters = /^\p{Mn}+$/u
/** Parts the letters of a Persian word, and isn't seen itself. */
const nonJoiner = '\u200c'

/** What the library wants to know of a sign. */
interface SignCategory {
  readonly isWhitespace: boolean
  readonly isZeroWidthDiacritic: boolean
  /** The library leaves these out. */
  readonly isInvisibleFormatMark: boolean
}

/**
 * What stretches of a page read as where the signs that are drawn don't tell, as in `हिन्दी`, which has signs for parts
 * of letters and for several at once. The PDF library asks it for each sign (`tools/pdf-text-changes.mjs`).
 */
export class ActualTexts {
  /** of all stretches around the next sign; undefined for those that are read as they are drawn */
  readonly #around: (string | undefined)[] = []
  /** Whether a sign has stood for its text since the last stretch began. */
  #isRead = false

  /** `text` is what the file says that the next stretch reads as, if it does. Stretches may stand within each other. */
  begin(text: string | undefined): void {
    this.#around.push(text || undefined)
    this.#isRead = false
  }

  end(): void {
    this.#around.pop()
  }

  /** Some programs draw a space for what isn't seen, such as the place where a word may be parted. */
  isSpace(): boolean {
    const text = this.#around.at(-1)
    return text === undefined || /\s/.test(text)
  }

  /** What kind of sign the text stands for, whose own `sign` may be that of a space or of a letter. */
  categoryOf(category: SignCategory, sign: string): SignCategory {
    if (sign === nonJoiner) return { ...category, isInvisibleFormatMark: false }
    const text = this.#around.at(-1)
    if (text === undefined || this.isSpace()) return category
    const isZeroWidthDiacritic = category.isZeroWidthDiacritic || overLetters.test(text)
    return { ...category, isWhitespace: false, isZeroWidthDiacritic }
  }

  /** The first sign of a stretch stands for all of its text; from the right, marks are drawn before their letter. */
  read(sign: string, width: number): string {
    const text = this.#around.at(-1)
    if (text === undefined || this.isSpace()) return asDrawn(sign)
    if (text === nonJoiner) return text
    if (!letter.test(text)) return /\s/.test(sign) ? '' : sign
    const isMark = width === 0 && !/\p{L}/u.test(sign) && !overLetters.test(text)
    if (this.#isRead || (isMark && rightToLeftLetter.test(text))) return ''
    this.#isRead = true
    return asDrawn(text)
  }
}

/** From the left, as the library takes all signs: it turns them round by itself. */
function asDrawn(text: string): string {
  return text.length > 1 && rightToLeftLetter.test(text) ? [...text].reverse().join('') : text
}
