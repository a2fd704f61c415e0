import { escapeRegExp } from 'es-toolkit'
import { na, value as valueError } from '../../../syntax/error-values.ts'
import {
  anything,
  boolean,
  integer,
  optional,
  single,
  text,
  type Whole,
  whole,
  withErrors,
} from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { fitsArray, fitsText } from '../../evaluate/limits.ts'
import { flatten } from '../../evaluate/value-lists.ts'
import { findWildcard, hasWildcard } from '../conditions/wildcard.ts'
import { getLargest } from '../statistics/numeric-values.ts'
import { textFunctions } from '../text/text.ts'

const signs = whole(text)

/** Texts cut up, put together and searched. */
export const fileTexts: FunctionFamily = {
  LEFT: defineEnd(textFunctions.LEFT!),
  RIGHT: defineEnd(textFunctions.RIGHT!),
  /** Only plain spaces: those of web pages, which break no line, stay. */
  TRIM: defineFunction({
    args: [text],
    call: whole => whole.replace(/ +/g, ' ').replace(/^ | $/g, ''),
  }),

  SEARCH: defineFunction({
    args: [text, text, optional(integer)],
    call(part, searched, start = 1) {
      if (start < 1 || start > searched.length + 1) return valueError
      const [wanted, letters] = [part.toLowerCase(), searched.toLowerCase()]
      const at = hasWildcard(wanted, this)
        ? findWildcard(wanted, letters, start - 1, this)
        : letters.indexOf(wanted, start - 1)
      return at === -1 ? valueError : at + 1
    },
  }),

  TEXTJOIN: defineFunction({
    args: [signs, single(boolean), signs],
    repeat: [signs],
    /** Several signs take turns. */
    call(between, skipsEmpty, ...parts) {
      const marks = listTexts([between])
      const texts = listTexts(parts)
      const joined = skipsEmpty ? texts.filter(Boolean) : texts
      let result = joined[0] ?? ''
      for (let at = 1; at < joined.length && fitsText(result.length); at++) {
        result += marks[(at - 1) % marks.length]! + joined[at]!
      }
      return fitsText(result.length) ? result : valueError
    },
  }),

  ENCODEURL: defineFunction({
    args: [text],
    // Half a pair of surrogates has no code.
    call: whole => encodeURIComponent(whole.replace(/\p{Surrogate}/gu, '\ufffd')),
  }),

  TEXTBEFORE: defineCut((whole, start) => whole.slice(0, start)),
  TEXTAFTER: defineCut((whole, _start, end) => whole.slice(end)),

  TEXTSPLIT: defineFunction({
    args: [
      single(text),
      signs,
      optional(signs),
      optional(single(boolean)),
      optional(single(integer)),
      optional(withErrors(single(anything))),
    ],
    size: 'evaluate',
    call(split, ofCols, ofRows = '', skipsEmpty = false, mode = 0, filling = na) {
      const cut = (one: string, by: Whole<string>) => {
        const sign = createSignPattern(by, mode === 1)
        return sign ? one.split(sign).filter(part => part !== '' || !skipsEmpty) : [one]
      }
      const rows = cut(split, ofRows).map(row => cut(row, ofCols))
      const width = getLargest(rows.map(({ length }) => length))
      if (!fitsArray(rows.length, width)) return valueError
      return rows.map(row => [...row, ...new Array(width - row.length).fill(filling)])
    },
  }),
}

/** Empty cells come as null. */
function listTexts(areas: readonly Whole<string>[]): readonly string[] {
  return flatten<string | null>(areas).map(one => one ?? '')
}

/** A part of an empty text is an empty text, too. In workbooks that are made here it is an empty cell. */
function defineEnd(target: FormulaFunction): FormulaFunction {
  return {
    ...target,
    call(...values) {
      const [, count = 1] = values as [string, number?]
      return count < 0 ? valueError : (target.call.apply(this, values) ?? '')
    },
  }
}

/** Cuts a text at one of its signs, which are counted from the end where their number is negative. */
function defineCut(cut: (whole: string, start: number, end: number) => string): FormulaFunction {
  return defineFunction({
    args: [
      text,
      signs,
      optional(integer),
      optional(integer),
      optional(boolean),
      optional(withErrors(anything)),
    ],
    call(searched, by, number = 1, mode = 0, endsWithSign = false, otherwise = na) {
      if (number === 0) return valueError
      const pattern = createSignPattern(by, mode === 1)
      const { length } = searched
      if (!pattern) return number > 0 ? cut(searched, 0, 0) : cut(searched, length, length)
      const found = Array.from(searched.matchAll(pattern), ({ index, 0: sign }) => {
        return { start: index, end: index + sign.length }
      })
      if (endsWithSign && number > 0) found.push({ start: length, end: length })
      else if (endsWithSign) found.unshift({ start: 0, end: 0 })
      const place = found.at(number > 0 ? number - 1 : number)
      return place ? cut(searched, place.start, place.end) : otherwise
    },
  })
}

/** Any of them. Undefined where there is none. */
function createSignPattern(signs: Whole<string>, ignoresCase: boolean): RegExp | undefined {
  const escaped = listTexts([signs]).filter(Boolean).map(escapeRegExp)
  return escaped.length > 0 ? new RegExp(escaped.join('|'), ignoresCase ? 'gi' : 'g') : undefined
}
