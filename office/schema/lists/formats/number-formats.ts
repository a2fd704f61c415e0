/*
 * Ties each format name that a list level can store to one object that writes numbers that way;
 * `formatListNumber` looks up the name and calls `write`. The Chinese formats are built first, as
 * a map of their own, and then spread into `numberFormats`, so both maps share the same objects. A
 * name that isn't in `numberFormats` leaves the number in a marker empty.
 */
import { CjkCountingNumberFormat, CjkTensNumberFormat } from './cjk-number-formats.ts'
import { DecimalNumberFormat, PaddedDecimalNumberFormat } from './decimal-number-format.ts'
import { DigitNumberFormat } from './digit-number-format.ts'
import { LetterNumberFormat } from './letter-number-format.ts'
import type { NumberFormat } from './number-format.ts'
import { LowerRomanNumberFormat, RomanNumberFormat } from './roman-number-format.ts'

// The three zeros look alike: U+96F6, U+25CB (white circle) and U+3007 (ideographic zero).
const commonDigits = '零一二三四五六七八九'
/**
 * In each digit string the place of a character is its value, from 0 to 9, so the order must not
 * change. This one and the next differ in their zero alone.
 */
const circleZeroDigits = '\u25cb一二三四五六七八九'
const ideographicZeroDigits = '\u3007一二三四五六七八九'
/**
 * The two legal sets differ at 2, 3 and 6: 貳參陸 against 贰叁陆.
 */
const traditionalLegalDigits = '零壹貳參肆伍陸柒捌玖'
const simplifiedLegalDigits = '零壹贰叁肆伍陆柒捌玖'
/**
 * For ten, a hundred and a thousand, in this order.
 */
const commonUnits = '十百千'
const legalUnits = '拾佰仟'
/**
 * 万 is ten thousand and 亿 a hundred million; the traditional string has the same groups in the
 * same order.
 */
const simplifiedGroups = '万亿兆'
const traditionalGroups = '萬億兆'

/** The ones of `numberFormats` that write numbers in Chinese */
export const chineseFormats: ReadonlyMap<string, NumberFormat> = new Map<string, NumberFormat>([
  ['chineseCounting', new CjkTensNumberFormat(circleZeroDigits, '十')],
  [
    'chineseCountingThousand',
    new CjkCountingNumberFormat({
      digits: commonDigits,
      units: commonUnits,
      groups: simplifiedGroups,
    }),
  ],
  [
    'chineseLegalSimplified',
    new CjkCountingNumberFormat({
      digits: simplifiedLegalDigits,
      units: legalUnits,
      groups: simplifiedGroups,
      suppressTenDigit: false,
    }),
  ],
  ['ideographDigital', new DigitNumberFormat(ideographicZeroDigits)],
  [
    'ideographLegalTraditional',
    new CjkCountingNumberFormat({
      digits: traditionalLegalDigits,
      units: legalUnits,
      groups: traditionalGroups,
      suppressTenDigit: false,
    }),
  ],
  ['taiwaneseCounting', new CjkTensNumberFormat(circleZeroDigits, '十')],
  [
    'taiwaneseCountingThousand',
    new CjkCountingNumberFormat({
      digits: commonDigits,
      units: commonUnits,
      groups: traditionalGroups,
    }),
  ],
  ['taiwaneseDigital', new DigitNumberFormat(circleZeroDigits)],
])

/** By the names that a list level's `format` may have beside those of bullets. */
export const numberFormats: ReadonlyMap<string, NumberFormat> = new Map<string, NumberFormat>([
  ['decimal', new DecimalNumberFormat()],
  ['decimalZero', new PaddedDecimalNumberFormat()],
  ['lowerLetter', new LetterNumberFormat(true)],
  ['upperLetter', new LetterNumberFormat(false)],
  ['lowerRoman', new LowerRomanNumberFormat()],
  ['upperRoman', new RomanNumberFormat()],
  ...chineseFormats,
])
