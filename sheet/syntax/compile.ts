import type { OperatorName } from './formula-handler.ts'
import { FormulaLexer } from './lexer.ts'
import type { EnterStep, FormulaProgram, ReferenceStep, Step } from './program.ts'
import type { Terminal } from './token-kinds.ts'

/** The text is no formula. */
class FormulaSyntaxError extends Error {
  override readonly name = 'FormulaSyntaxError'
}

/** How tightly operators bind. Those of one level are taken from the left. */
const binaryLevels: ReadonlyMap<Terminal, number> = new Map([
  ['=', 1],
  ['<>', 1],
  ['<', 1],
  ['>', 1],
  ['<=', 1],
  ['>=', 1],
  ['&', 2],
  ['+', 3],
  ['-', 3],
  ['*', 4],
  ['/', 4],
  ['^', 5],
  [':', 8],
])
const percentLevel = 6
const signLevel = 7

/** What this function gives is a function, which may be called on the spot: LAMBDA(x,x*2)(3) */
const lambda = 'LAMBDA'

const referenceSteps: ReadonlyMap<Terminal, ReferenceStep> = new Map([
  ['CELL', 'cell'],
  ['COLRANGECELL', 'columns'],
  ['ROWRANGECELL', 'rows'],
  ['VARIABLE', 'name'],
])

/** Waits for its right operand to be complete. */
interface WaitingOperator {
  readonly level: number
  readonly step: Step
}

/** A function whose arguments are being read. */
interface OpenCall {
  readonly name: string
  readonly entered: EnterStep
  /** What is called is the value before the bracket, not a function with this name. */
  readonly isValue: boolean
  /** A first argument that was left out makes an empty list, which only a comma fills. */
  list: 'none' | 'empty' | 'filled'
}

/** An open bracket, or the formula itself. */
interface Scope {
  readonly operators: WaitingOperator[]
  /** Null for a bracket that only groups. */
  readonly call: OpenCall | null
}

/**
 * Puts the parts of a formula, which stands without its "=", in the order of their evaluation. Open
 * brackets are kept in a list, so no file can exhaust the call stack with them.
 */
export function compileFormula(text: string): FormulaProgram {
  return new Compiler(text).compile()
}

class Compiler {
  readonly #text: string
  readonly #lexer: FormulaLexer
  readonly #steps: Step[] = []
  readonly #scopes: Scope[] = [{ operators: [], call: null }]
  #symbol: Terminal = 'EOF'
  /** Where the last token ends that fits the grammar. Errors name its line. */
  #accepted = 0

  constructor(text: string) {
    this.#text = text
    this.#lexer = new FormulaLexer().setInput(text)
  }

  compile(): FormulaProgram {
    this.#advance()
    let wantsOperand = true
    while (wantsOperand || this.#symbol !== 'EOF') {
      wantsOperand = wantsOperand ? this.#readOperand() : this.#readOperator()
    }
    if (this.#scopes.length > 1) this.#fail()
    this.#applyOperators(0)
    return this.#steps
  }

  get #scope(): Scope {
    return this.#scopes.at(-1)!
  }

  /** Answers whether an operand must follow, as after a sign or an opening bracket. */
  #readOperand(): boolean {
    const symbol = this.#symbol
    switch (symbol) {
      case '-':
      case '+':
        this.#readSign(symbol)
        return true
      case '(':
        this.#scopes.push({ operators: [], call: null })
        this.#advance()
        return true
      case 'FUNCTION':
        this.#openCall(this.#lexer.yytext, false)
        this.#advance()
        this.#expect('(')
        return true
      case ')':
      case 'COMMA':
        this.#readEmptyArgument(symbol)
        return symbol === 'COMMA'
      case '{':
        this.#readArray()
        return false
      case 'SHEETNAME':
        this.#readReference(this.#lexer.yytext)
        return false
      default:
        if (referenceSteps.has(symbol)) {
          this.#readReference()
          return false
        }
        this.#readConstant()
        this.#steps.push({ do: 'constant' })
        return false
    }
  }

  #readSign(symbol: '+' | '-'): void {
    const name = symbol === '-' ? 'invert' : 'plus'
    const step: Step = { do: 'operator', name, operands: 1 }
    this.#scope.operators.push({ level: signLevel, step })
    this.#advance()
  }

  /** An argument that was left out ends where it would begin. */
  #readEmptyArgument(end: ')' | 'COMMA'): void {
    const { call, operators } = this.#scope
    if (!call || operators.length > 0) this.#fail()
    this.#endArgument(call, true)
    if (end === ')') this.#closeScope()
    this.#advance()
  }

  /** Reads what may follow an operand, and answers whether another one must come. */
  #readOperator(): boolean {
    const symbol = this.#symbol
    const level = binaryLevels.get(symbol)
    if (level !== undefined) {
      this.#applyOperators(level)
      const step: Step =
        symbol === ':'
          ? { do: 'range' }
          : { do: 'operator', name: symbol as OperatorName, operands: 2 }
      this.#scope.operators.push({ level, step })
      this.#advance()
      return true
    }
    if (symbol === '%') {
      this.#applyOperators(percentLevel)
      this.#steps.push({ do: 'operator', name: '%', operands: 1 })
      this.#advance()
      return false
    }
    if (symbol === '(' && this.#isCallable()) {
      this.#openCall(lambda, true)
      this.#advance()
      return true
    }

    const { call } = this.#scope
    const endsArgument = call !== null && (symbol === ')' || symbol === 'COMMA')
    const closesGroup = call === null && symbol === ')' && this.#scopes.length > 1
    if (!endsArgument && !closesGroup) this.#fail()
    this.#applyOperators(0)
    if (call) this.#endArgument(call, false)
    if (symbol === ')') this.#closeScope()
    this.#advance()
    return symbol === 'COMMA'
  }

  /** Operators that bind at least as tightly have all their operands now. */
  #applyOperators(level: number): void {
    const { operators } = this.#scope
    while (operators.length > 0 && operators.at(-1)!.level >= level) {
      this.#steps.push(operators.pop()!.step)
    }
  }

  #endArgument(call: OpenCall, isEmpty: boolean): void {
    if (call.list === 'none') {
      this.#steps.push({ do: 'arguments', hasFirst: !isEmpty })
      call.list = isEmpty ? 'empty' : 'filled'
      return
    }
    this.#steps.push({ do: 'argument', isEmpty, followsEmpty: call.list === 'empty' })
    call.list = 'filled'
  }

  /** Whether the last operand may be a function that the formula defines. */
  #isCallable(): boolean {
    const last = this.#steps.at(-1)
    return last?.do === 'callValue' || (last?.do === 'call' && last.upperCaseName === lambda)
  }

  #openCall(name: string, isValue: boolean): void {
    const entered: EnterStep = { do: 'enter', name: name.toUpperCase(), call: 0 }
    this.#steps.push(entered)
    this.#scopes.push({ operators: [], call: { name, entered, isValue, list: 'none' } })
  }

  #closeScope(): void {
    const { call } = this.#scopes.pop()!
    if (!call) return
    const { name, entered, isValue } = call
    entered.call = this.#steps.length
    this.#steps.push(
      isValue ? { do: 'callValue', name } : { do: 'call', name, upperCaseName: entered.name },
    )
  }

  #readReference(sheetPrefix?: string): void {
    if (sheetPrefix !== undefined) this.#advance()
    const reference = referenceSteps.get(this.#symbol)
    if (!reference) this.#fail()
    // Names are looked up by the sheet alone.
    const prefix = reference === 'name' ? sheetPrefix?.slice(0, -1) : sheetPrefix
    this.#steps.push({ do: reference, text: this.#lexer.yytext, sheetPrefix: prefix })
    this.#advance()
  }

  #readConstant(): void {
    const text = this.#lexer.yytext
    switch (this.#symbol) {
      case 'NUMBER':
        this.#steps.push({ do: 'number', text })
        break
      case 'STRING':
        this.#steps.push({ do: 'string', text })
        break
      case 'LOGIC':
        this.#steps.push({ do: 'logic', value: text.toUpperCase() === 'TRUE' })
        break
      case 'ERROR':
        this.#steps.push({ do: 'error', text: text.toUpperCase() })
        break
      default:
        this.#fail()
    }
    this.#advance()
  }

  /** Rows end with ";", and only constants may stand in them. */
  #readArray(): void {
    const rowLengths = [0]
    do {
      if (this.#symbol === 'SEMICOLON') rowLengths.push(0)
      this.#advance()
      this.#readElement()
      rowLengths[rowLengths.length - 1]! += 1
    } while (this.#symbol === 'COMMA' || this.#symbol === 'SEMICOLON')
    this.#expect('}')
    this.#steps.push({ do: 'array', rowLengths })
  }

  #readElement(): void {
    const sign = this.#symbol
    if (sign !== '-' && sign !== '+') {
      this.#readConstant()
      return
    }
    this.#advance()
    const text = this.#lexer.yytext
    this.#expect('NUMBER')
    this.#steps.push({ do: sign === '-' ? 'negativeNumber' : 'number', text })
  }

  #expect(symbol: Terminal): void {
    if (this.#symbol !== symbol) this.#fail()
    this.#advance()
  }

  #advance(): void {
    this.#accepted = this.#lexer.position
    this.#symbol = this.#lexer.lex()
    if (this.#symbol === 'error') {
      throw new FormulaSyntaxError(`Unrecognized text: ${this.#lexer.yytext}`)
    }
  }

  #fail(): never {
    const line = this.#text.slice(0, this.#accepted).split(/\r\n?|\n/).length
    throw new FormulaSyntaxError(`Parse error on line ${line}: Unexpected '${this.#symbol}'`)
  }
}
