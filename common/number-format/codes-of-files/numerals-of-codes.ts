import { own } from '../../own.ts'
import type { AuthorLanguage } from './section-tag.ts'

/** By the number in "[DBNum1]" and so on. */
const numerals: Readonly<Record<AuthorLanguage, readonly string[]>> = {
  'ja-JP': ['jpan', 'jpanfin', 'fullwide'],
  'zh-CN': ['hans', 'hansfin', 'fullwide'],
  'zh-TW': ['hant', 'hantfin', 'fullwide'],
  'ko-KR': ['hant', 'hantfin', 'fullwide', 'kore'],
}

/** By the highest byte of a language's number, from 2 on. */
const scripts =
  'arab arabext deva beng guru gujr orya tamldec telu knda mlym thai laoo tibt mymr'.split(' ')
/** The highest byte for the first of `numerals`; the others follow, one language after the other. */
const firstNumerals = 0x1b
const allNumerals = Object.values(numerals).flat()

/**
 * The name of the digits that a section of a format code asks for; empty for the usual ones. `found` are its signs, `tagNumber`
 * is that of its tag (`SectionTag`).
 */
export function findNumerals(found: readonly string[], tagNumber: number, language = ''): string {
  const script = tagNumber >>> 24
  const digitsName = scripts[script - 2] ?? allNumerals[script - firstNumerals]
  if (digitsName) return digitsName
  const kind = found.map(sign => /^\[DBNum([1-4])\]$/i.exec(sign)?.[1]).find(Boolean)
  return (kind && own(numerals, language)?.[Number(kind) - 1]) || ''
}
