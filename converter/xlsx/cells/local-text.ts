import type { CellContent } from './cell-values.ts'

/** What stands as the last argument: where TEXT is called, mostly its format. */
const lastLiteral = /,\s*"((?:[^"]|"")*)"\s*\)/g
/** What a format has besides its codes: quoted and escaped signs, conditions and languages in brackets. */
const quoted = /""[^"]*""|\\.|\[[^\]]*\]|[_*]./g
const englishWords = /AM\/PM|A\/P|General|E(?=[+-])/gi
/** As in "TT.MM.JJJJ" and "0,00". */
const isForeign = /(?![dmyhs])\p{L}|0,0{1,2}(?![0#])/iu
const namesDays = /m{3}|d{3}/i
const englishDays =
  /(?<!\p{L})(?:jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|sep(?:tember)?|oct(?:ober)?|nov(?:ember)?|dec(?:ember)?|(?:mon|tues?|wed(?:nes)?|thu(?:rs)?|fri|sat(?:ur)?|sun)(?:day)?)(?!\p{L})/iu

/**
 * Whether a text has a date or number in the way of its author's language. TEXT reads formats in that of the
 * program, which the file doesn't name, so that only the stored result is right.
 */
export function isLocalText(formula: string, result: CellContent | undefined): boolean {
  if (typeof result !== 'string' || !/\bTEXT\s*\(/i.test(formula)) return false
  return [...formula.matchAll(lastLiteral)].some(([, literal = '']) => {
    const format = literal.replace(quoted, '').replace(englishWords, '')
    return isForeign.test(format) || (namesDays.test(format) && !englishDays.test(result))
  })
}
