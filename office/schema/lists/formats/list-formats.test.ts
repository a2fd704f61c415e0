/*
 * Checks list numbering from single numbers up to whole markers: writing and reading a number, the
 * default text of a level, the filling of that text, and the tables of CSS names. Most cases are
 * tables of expected values, gathered around the places where a format changes its pattern.
 */
import { describe, expect, it } from 'vitest'
import { bulletFormatToCssListStyle, cssListStyleToNumFmt } from './html-list-styles.ts'
import { defaultListText, formatListNumber } from './list-formats.ts'
import { fillListText } from './list-items.ts'
import { numberFormats } from './number-formats.ts'

describe('the number of a list item', () => {
  // Letters repeat: 28 is the second letter in the second round, so "bb". Counting formats work in
  // groups of four digits: 100010 splits into 10 and 0010, where the first drops its leading one
  // and the second gets a single zero in front.
  it.each<[format: string, written: Readonly<Record<number, string>>]>([
    ['decimal', { 0: '0', 12: '12' }],
    ['decimalZero', { 0: '00', 7: '07', 123: '123' }],
    ['lowerLetter', { 0: '', 1: 'a', 26: 'z', 27: 'aa', 28: 'bb', 52: 'zz', 53: 'aaa' }],
    ['upperLetter', { 27: 'AA', 53: 'AAA' }],
    ['upperRoman', { 0: '', 4: 'IV', 1994: 'MCMXCIV', 3999: 'MMMCMXCIX', 4000: 'MMMM' }],
    ['lowerRoman', { 14: 'xiv' }],
    ['chineseCounting', { 0: '○', 10: '十', 11: '十一', 20: '二十', 99: '九十九', 100: '一○○' }],
    [
      'chineseCountingThousand',
      {
        0: '零',
        10: '十',
        105: '一百零五',
        110: '一百一十',
        1010: '一千零一十',
        10000: '一万',
        10500: '一万零五百',
        100000: '十万',
        100010: '十万零一十',
        100000000: '一亿',
        100000001: '一亿零一',
        1e16: '一万兆',
      },
    ],
    ['chineseLegalSimplified', { 10: '壹拾', 11: '壹拾壹', 100000: '壹拾万' }],
    ['ideographLegalTraditional', { 20: '貳拾', 10000: '壹萬' }],
    ['taiwaneseCounting', { 10: '十' }],
    ['taiwaneseCountingThousand', { 10500: '一萬零五百' }],
    ['ideographDigital', { 10: '一\u3007' }],
    ['taiwaneseDigital', { 10: '一\u25cb' }],
  ])('is written as %s', (format, written) => {
    // Keys come back as strings, so they are made numbers again.
    for (const [n, text] of Object.entries(written)) {
      expect(formatListNumber(format, Number(n)), n).toBe(text)
    }
  })

  // `constructor` is a name that plain objects inherit, and must count as unknown like any other.
  it('is a bullet, or nothing where the format is unknown or the number none', () => {
    expect(formatListNumber('bullet_★', 3)).toBe('★')
    expect(formatListNumber('bullet', 3)).toBe('●')
    expect(formatListNumber('bullet_', 3)).toBe('●')
    expect(formatListNumber('decimal', -1)).toBe('')
    expect(formatListNumber('decimal', Number.NaN)).toBe('')
    expect(formatListNumber('constructor', 1)).toBe('')
    expect(formatListNumber('picture_7', 1)).toBe('')
  })

  // The two zeros U+3007 and U+25CB look alike, but each digital format reads only its own.
  it.each<[format: string, read: Readonly<Record<string, number>>]>([
    ['decimal', { '12.': 12, '-1': Number.NaN, x: Number.NaN }],
    ['lowerLetter', { '': 0, b: 2, AA: 27, aa: 27, Ab: Number.NaN, '1': Number.NaN }],
    [
      'upperRoman',
      {
        '': 0,
        XIV: 14,
        iv: 4,
        MMMM: 4000,
        IXI: 10,
        IIII: Number.NaN,
        VV: Number.NaN,
        IC: Number.NaN,
        IIX: Number.NaN,
        iV: Number.NaN,
        MMMMMMMMMM: Number.NaN,
      },
    ],
    ['ideographDigital', { '一\u3007': 10, '一\u25cb': Number.NaN, '': Number.NaN }],
    ['taiwaneseDigital', { '一\u3007': Number.NaN }],
    ['chineseCounting', { 十: Number.NaN }],
  ])('is read from %s', (format, read) => {
    for (const [text, n] of Object.entries(read)) {
      // `toBe` takes not-a-number as equal to itself, so refused texts can be listed like the
      // others.
      expect(numberFormats.get(format)!.read(text), text).toBe(n)
    }
  })
})

it('puts after a number what its format asks for', () => {
  const texts = [
    defaultListText('decimal', 0),
    defaultListText('lowerRoman', 3),
    defaultListText('bullet_●', 1),
    defaultListText('taiwaneseDigital', 0),
    defaultListText('decimal', 12),
    defaultListText(null),
  ]
  // Levels count from 0 and placeholders from 1. Level 12 is held at the ninth, and a bullet gets
  // no sign after it.
  expect(texts).toEqual(['%1.', '%4.', '%2', '%1、', '%9.', '%1'])
})

it('has no marker without end', () => {
  const fill = (template: string) => fillListText(template, [{ format: 'decimal' }], [12])
  expect(fill('%1.')).toBe('12.')
  expect(fill('%1.'.repeat(200))).toHaveLength(100)
  // The text is 101 UTF-16 units long. A cut at 100 would split the last emoji, so that is dropped
  // whole and 99 remain.
  expect(fill(`1${'😀'.repeat(50)}`)).toBe(`1${'😀'.repeat(49)}`)
})

it('knows the list styles of CSS', () => {
  // The sizes also reveal a name listed twice, which would leave one entry fewer.
  expect(cssListStyleToNumFmt.size).toBe(54)
  expect(cssListStyleToNumFmt.get('cjk-ideographic')).toBe('taiwaneseCountingThousand')
  expect(bulletFormatToCssListStyle.size).toBe(18)
  expect(bulletFormatToCssListStyle.get('bullet_▸')).toBe('disclosure-closed')
})
