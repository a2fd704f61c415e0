/*
 * Collects the references of a formula in one pass over its tokens, joining cells linked by ":"
 * into one open range. Only at the end do these become ranges, and what gives none is dropped.
 */
import { isDefined } from '#common/is-defined.ts'
import { type LabelCoord, labelToCoord } from './coord-labels.ts'
import { extractSheetName } from './labels.ts'
import { FormulaLexer } from './lexer.ts'
import { partsToRange } from './range-text.ts'
import { type FormulaRef, NameRef } from './references.ts'

/** All that a formula refers to, in order. Without a list of tokens: workbooks have tens of thousands of formulas. */
export function getFormulaRanges(text: string): FormulaRef[] {
  const lexer = new FormulaLexer().setInput(text)
  const found: (FormulaRef | OpenRange)[] = []
  /** The last range of cells, as long as ":" and another cell may follow. */
  let range: OpenRange | undefined
  let followsColon = false
  let prefix: string | undefined
  while (!lexer.done) {
    const symbol = lexer.next()
    // Taken before the next line replaces it: a prefix holds for the very next token alone, and
    // white space uses it up.
    const sheetName = prefix && extractSheetName(prefix)
    prefix = symbol === 'SHEETNAME' ? lexer.yytext : undefined
    // White space leaves the range open, so "A1 : B2" is still one.
    if (symbol === false) continue
    if (symbol === ':' && range && !followsColon) {
      followsColon = true
      continue
    }
    if (symbol === 'CELL') {
      const part = labelToCoord(lexer.yytext)
      if (range && followsColon) range.parts.push(part)
      else {
        range = { parts: [part], sheetName }
        found.push(range)
      }
    } else {
      // Whatever else comes ends the range, a sheet name too: A1:Data!B2 gives two references.
      range = undefined
      if (symbol === 'VARIABLE') found.push(new NameRef(lexer.yytext.toLowerCase(), sheetName))
      if (symbol === 'COLRANGECELL' || symbol === 'ROWRANGECELL') {
        found.push({ parts: lexer.yytext.split(':').map(labelToCoord), sheetName })
      }
    }
    followsColon = false
  }
  return found
    .map(one => ('parts' in one ? partsToRange(one.parts, one.sheetName) : one))
    .filter(isDefined)
}

interface OpenRange {
  readonly parts: LabelCoord[]
  readonly sheetName: string | undefined
}
