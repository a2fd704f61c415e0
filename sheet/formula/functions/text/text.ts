/*
 * Implements the functions that measure, cut, search, join and rewrite texts. Positions from
 * formulas count from 1 and are turned into JavaScript's offsets from 0 at each use. Functions
 * that can lengthen a text without bound, such as REPT and CONCAT, test the resulting length with
 * `fitsText` before they build it.
 */
import * as errors from '../../../syntax/error-values.ts'
import { anything, filled, integer, optional, text, type Whole } from '../../evaluate/argument.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { fitsText } from '../../evaluate/limits.ts'
import { flatten } from '../../evaluate/value-lists.ts'

/** Places in texts are UTF-16 units, counted from 1. LEFT and RIGHT give null, an empty cell, for an empty text. */
export const textFunctions: FunctionFamily = {
  LEN: defineFunction({ args: [text], call: ({ length }) => length }),
  EXACT: defineFunction({ args: [text, text], call: (one, other) => one === other }),
  T: defineFunction({ args: [anything], call: value => (typeof value === 'string' ? value : '') }),

  LEFT: defineFunction({
    args: [text, optional(integer)],
    call(whole, count = 1) {
      // Tested before the empty text, so a negative count is an error for that as well.
      if (count < 0) return errors.value
      return whole === '' ? null : whole.slice(0, count)
    },
  }),
  RIGHT: defineFunction({
    args: [text, optional(integer)],
    // A count of 0 needs its own answer, because `slice(-0)` would return the whole text.
    call(whole, count = 1) {
      if (whole === '') return null
      // Unlike in LEFT, a count below 0 is no error.
      return count > 0 ? whole.slice(-count) : ''
    },
  }),
  MID: defineFunction({
    args: [text, integer, integer],
    // MID("abcdef",3,2) slices from 2 to 4 and gives "cd". A start beyond the end gives an empty
    // text.
    call: (whole, start, count) =>
      start < 1 || count < 0 ? errors.value : whole.slice(start - 1, start - 1 + count),
  }),

  CONCAT: defineFunction({ args: [filled(text)], repeat: [filled(text)], call: join }),
  CONCATENATE: defineFunction({ args: [text], repeat: [text], call: join }),
  REPT: defineFunction({
    args: [text, integer],
    call: (part, times) =>
      times < 0 || !fitsText(part.length * times) ? errors.value : part.repeat(times),
  }),

  FIND: defineFunction({
    args: [text, text, optional(integer)],
    call(part, whole, start = 1) {
      // A start just behind the last character is allowed: FIND("","abc",4) is 4. Without the
      // upper limit a start of 5 would give 4 too, since `indexOf` stops at the text's end.
      if (start < 1 || start - 1 > whole.length) return errors.value
      return findPosition(part, whole, start)
    },
  }),
  /** A start before the text counts as its beginning. FIND refuses that. */
  SEARCH: defineFunction({
    args: [text, text, optional(integer)],
    // The part is taken literally, so "*" finds only an asterisk.
    call: (part, whole, start = 1) => findPosition(part.toLowerCase(), whole.toLowerCase(), start),
  }),
  REPLACE: defineFunction({
    args: [text, integer, integer, text],
    call(whole, start, count, part) {
      if (start < 1 || count < 0) return errors.value
      // With start 2 and count 3, "abcdef" keeps "a" and "ef" around the new part.
      return whole.slice(0, start - 1) + part + whole.slice(start - 1 + count)
    },
  }),
  SUBSTITUTE: defineFunction({
    args: [text, text, text, optional(integer)],
    call: substitute,
  }),

  LOWER: defineRewriting(whole => whole.toLowerCase()),
  UPPER: defineRewriting(whole => whole.toUpperCase()),
  PROPER: defineFunction({
    args: [text],
    call: whole => (whole === '' ? errors.value : capitalize(whole)),
  }),
  TRIM: defineRewriting(whole => whole.replace(/ +/g, ' ').trim()),
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what it takes out
  CLEAN: defineRewriting(whole => whole.replace(/[\0-\x1f]/g, '')),

  CHAR: defineCharacter(),
  UNICHAR: defineCharacter(),
  CODE: defineCode(),
  UNICODE: defineCode(),
}

function defineRewriting(rewrite: (whole: string) => string): FormulaFunction {
  return defineFunction({ args: [text], call: rewrite })
}

/** By convention, a character is one UTF-16 unit here. Workbooks from files have all of Unicode (`files/letters.ts`). */
function defineCharacter(): FormulaFunction {
  return defineFunction({
    args: [integer],
    // `fromCharCode` uses only the lowest 16 bits, so 65536 + 65 gives "A" again.
    call: code => (code > 0 ? String.fromCharCode(code) : errors.value),
  })
}

function defineCode(): FormulaFunction {
  return defineFunction({
    args: [text],
    call: whole => (whole === '' ? errors.value : whole.charCodeAt(0)),
  })
}

function join(...parts: readonly Whole<string | null>[]) {
  const texts = flatten(parts)
  // Empty cells come as null. They add no length, and `join` writes nothing for them.
  const length = texts.reduce((sum, one) => sum + (one?.length ?? 0), 0)
  return fitsText(length) ? texts.join('') : errors.value
}

function findPosition(part: string, whole: string, start: number) {
  // `indexOf` takes a negative offset as 0, which is what lets SEARCH start before the text.
  const at = whole.indexOf(part, start - 1)
  return at === -1 ? errors.value : at + 1
}

/** Words begin at a letter from A to Z, whatever stands before it, and end at a white space. */
function capitalize(whole: string): string {
  // The rest of a word runs to the next white space, so "o'neil-smith" becomes "O'neil-smith".
  // Digits and accented letters don't begin a word: "2nd" turns into "2Nd" and "élan" into "éLan".
  return whole.replace(/[a-z]\S*/gi, word => word[0]!.toUpperCase() + word.slice(1).toLowerCase())
}

function substitute(whole: string, old: string, part: string, instance?: number) {
  if (instance !== undefined && instance <= 0) return errors.value
  // Splitting by an empty text would cut between all characters and put the new part there.
  if (whole === '' || old === '') return whole
  const between = whole.split(old)
  if (instance === undefined) {
    // There is one occurrence fewer than there are pieces. "aaa" split by "aa" gives "" and "a",
    // so one replacement by "b" changes the length by -1, to "ba".
    const growth = (part.length - old.length) * (between.length - 1)
    return fitsText(whole.length + growth) ? between.join(part) : errors.value
  }
  // "a-b-c" has three pieces but two hyphens, so a third instance doesn't exist and the text
  // stays.
  if (instance >= between.length) return whole
  // For instance 2 of "a-b-c", the first two pieces are joined again as "a-b", then come the new
  // part and "c".
  return between.slice(0, instance).join(old) + part + between.slice(instance).join(old)
}
