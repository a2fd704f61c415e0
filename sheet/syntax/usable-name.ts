import { FormulaLexer } from './lexer.ts'

/** Whether formulas read the name as nothing else, such as a cell. Formulas of rules are kept in R1C1 form. */
export function isUsableName(name: string): boolean {
  return (['A1', 'R1C1'] as const).every(notation => {
    const lexer = new FormulaLexer(notation).setInput(name)
    return lexer.next() === 'VARIABLE' && lexer.done
  })
}
