import { FormulaLexer } from './lexer.ts'

/** Whether formulas can use the name, and read it as nothing else. Those of rules write cells as "R1C1". */
export function isUsableName(name: string): boolean {
  return (['A1', 'R1C1'] as const).every(notation => {
    const lexer = new FormulaLexer(notation).setInput(name)
    return lexer.next() === 'VARIABLE' && lexer.done
  })
}
