import * as errors from '../../../syntax/error-values.ts'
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
import { findWildcard, hasWildcard } from '../conditions/wildcard.ts'
import { getLargest } from '../statistics/numeric-values.ts'
import { textFunctions } from '../text/text.ts'
import { findSigns, listTexts, toLowerLetters } from './find-signs.ts'

/** What stands between parts of a text, such as ", ". There may be several. */
export const signs = whole(text)
/** The `matchMode` for which capitals and small letters are alike */
const ignoringCase = 1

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
      if (start < 1 || start > searched.length + 1) return errors.value
      const [wanted, letters] = [toLowerLetters(part), toLowerLetters(searched)]
      const at = hasWildcard(wanted, this)
        ? findWildcard(wanted, letters, start - 1, this)
        : letters.indexOf(wanted, start - 1)
      return at === -1 ? errors.value : at + 1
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
        // A range beyond the end of its sheet has no sign.
        result += (marks[(at - 1) % marks.length] ?? '') + joined[at]!
      }
      return fitsText(result.length) ? result : errors.value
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
    call(split, ofCols, ofRows = '', skipsEmpty = false, matchMode = 0, filling = errors.na) {
      const cut = (one: string, by: Whole<string | null>) => {
        if (isEmpty(by)) return [one]
        const places = [...findSigns(one, by, matchMode === ignoringCase, this.budget)]
        const starts = [0, ...places.map(({ end }) => end)]
        const parts = starts.map((start, at) => one.slice(start, places[at]?.start))
        return parts.filter(part => part !== '' || !skipsEmpty)
      }
      const rows = cut(split, ofRows).map(row => cut(row, ofCols))
      const width = getLargest(rows.map(({ length }) => length))
      if (!fitsArray(rows.length, width)) return errors.value
      return rows.map(row => [...row, ...new Array(width - row.length).fill(filling)])
    },
  }),
}

/** Whether there is no sign to cut at. */
function isEmpty(signs: Whole<string | null>): boolean {
  return !listTexts([signs]).some(Boolean)
}

/** A part of an empty text is an empty text, too. In workbooks that are made here it is an empty cell. */
function defineEnd(target: FormulaFunction): FormulaFunction {
  return {
    ...target,
    call(...values) {
      const [, count = 1] = values as [string, number?]
      return count < 0 ? errors.value : (target.call.apply(this, values) ?? '')
    },
  }
}

/** Cuts a text at the first, second or later place where one of the signs stands. A number below 0 counts from the end. */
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
    call(searched, by, number = 1, matchMode = 0, endsWithSign = false, otherwise = errors.na) {
      if (number === 0) return errors.value
      const { length } = searched
      if (isEmpty(by)) {
        return number > 0 ? cut(searched, 0, 0) : cut(searched, length, length)
      }
      const found = [...findSigns(searched, by, matchMode === ignoringCase, this.budget)]
      if (endsWithSign && number > 0) found.push({ start: length, end: length })
      else if (endsWithSign) found.unshift({ start: 0, end: 0 })
      const place = found.at(number > 0 ? number - 1 : number)
      return place ? cut(searched, place.start, place.end) : otherwise
    },
  })
}
