import { type ArgumentKind, fileSignatures } from '#sheet/formula/functions/function-signatures.ts'
import type { TokenSymbol } from '#sheet/syntax/token-kinds.ts'
import { arrayFunctions } from './array-functions.ts'

export interface Token {
  readonly symbol: TokenSymbol
  readonly text: string
}

/** Opens the arguments of a function that LAMBDA gave. */
export const calledValue = ')('

/**
 * Whether a formula gives a value for each one that stands in some place. "perhaps" where there may
 * also be fewer: IF can choose another argument, and ROW has one number for all cells of a row.
 */
type Spreading = 'yes' | 'perhaps' | 'no'

/** An open bracket. */
interface Frame {
  /** In capitals; empty for mere parentheses, "{" for lists, or `calledValue`. */
  readonly opener: string
  argument: number
  /** What stands around it works on whole ranges. */
  readonly isArray: boolean
  /** All of it is used as one value. */
  readonly isOne: boolean
  /** of the place where it stands, as `spreads` tells it */
  readonly spreading: Spreading
}

const operators: ReadonlySet<TokenSymbol | undefined> = new Set([
  ...(['+', '-', '*', '/', '^', '&', '%', '=', '<', '>', '<=', '>=', '<>'] as const),
])

/** They take a range and give a number for each of its lines. */
const numbering: ReadonlySet<string> = new Set(['ROW', 'COLUMN'])

/** The brackets around the token that is being read, and what they want of it. */
export class TokenFrames {
  readonly #tokens: readonly Token[]
  readonly #isArray: boolean
  readonly #frames: Frame[] = []
  /** Where each opening parenthesis is closed. */
  readonly #ends: ReadonlyMap<number, number>
  #hasClosedLambda = false

  /** In an array formula ranges are computed whole. */
  constructor(tokens: readonly Token[], isArray: boolean) {
    this.#tokens = tokens
    this.#isArray = isArray
    this.#ends = findEnds(tokens)
  }

  get opener(): string | undefined {
    return this.#frames.at(-1)?.opener
  }

  /** `start` is the first token, `bracket` the one that opens. */
  open(opener: string, start: number, bracket = start): void {
    const end = this.#ends.get(bracket) ?? bracket
    this.#frames.push({
      opener,
      argument: 0,
      isArray: this.#isInArray(),
      isOne: this.wantsOneValue(start, end),
      spreading: this.spreads(),
    })
  }

  close(): void {
    const opener = this.#frames.pop()?.opener
    this.#hasClosedLambda = opener === 'LAMBDA' || opener === calledValue
  }

  /** Whether what ends here may be called. */
  get hasClosedLambda(): boolean {
    return this.#hasClosedLambda
  }

  /** Answers whether there is a function or a list that can have one. */
  nextArgument(): boolean {
    const frame = this.#frames.at(-1)
    if (!frame?.opener) return false
    frame.argument++
    return true
  }

  /**
   * Whether what stands from `start` to `end` is used as one value. A range then stands for its cell in the
   * formula's own row or column, unless that is an array formula.
   */
  wantsOneValue(start: number, end: number): boolean {
    const frame = this.#frames.at(-1)
    if (frame?.opener === 'SINGLE') return true
    if (this.#isInArray()) return false
    if (operators.has(this.#symbolBeside(start, -1))) return true
    if (operators.has(this.#symbolBeside(end, 1))) return true
    if (!frame) return true
    // A name stands for a whole range, whatever is made of it.
    if (frame.opener === 'LET' && frame.argument % 2 === 1) return false
    const kind = kindOf(frame)
    // An argument that is handed on as it is counts for what becomes of the whole call.
    return kind === 'b' ? frame.isOne : kind === 'v'
  }

  /** Whether the formula gives a value for each one that stands here. */
  spreads(): Spreading {
    const frame = this.#frames.at(-1)
    if (!frame) return 'yes'
    const { opener, spreading } = frame
    if (!opener || opener === '{' || spreading === 'no') return spreading
    const kind = numbering.has(opener) ? 'b' : kindOf(frame)
    if (kind === 'r') return 'no'
    return kind === 'b' ? 'perhaps' : spreading
  }

  /** Whether it is a name to which LET gives the value behind it, or one of LAMBDA's arguments. */
  isNamed(at: number): boolean {
    const frame = this.#frames.at(-1)
    const isLet = frame?.opener === 'LET' && frame.argument % 2 === 0
    if (!isLet && frame?.opener !== 'LAMBDA') return false
    return isWholeArgument(this.#tokens, at, at) && this.#symbolBeside(at, 1) === 'COMMA'
  }

  /** Whether the token is all of the first argument. */
  isFirstArgument(at: number): boolean {
    return this.#symbolBeside(at, -1) === '(' && isWholeArgument(this.#tokens, at, at)
  }

  #isInArray(): boolean {
    const frame = this.#frames.at(-1)
    if (!frame) return this.#isArray
    return frame.isArray || (arrayFunctions.has(frame.opener) && kindOf(frame) === 'r')
  }

  #symbolBeside(at: number, step: 1 | -1): TokenSymbol | undefined {
    return symbolBeside(this.#tokens, at, step)
  }
}

/** Whether the tokens from `start` to `end` are all that stands in an argument. */
export function isWholeArgument(tokens: readonly Token[], start: number, end: number): boolean {
  const before = symbolBeside(tokens, start, -1)
  const after = symbolBeside(tokens, end, 1)
  return (before === '(' || before === 'COMMA') && (after === ')' || after === 'COMMA')
}

/** The next symbol that isn't white space, of which the lexer gives `false`. */
function symbolBeside(tokens: readonly Token[], at: number, step: 1 | -1): TokenSymbol | undefined {
  let beside = at + step
  while (tokens[beside]?.symbol === false) beside += step
  return tokens[beside]?.symbol
}

function kindOf({ opener, argument }: Frame): ArgumentKind {
  if (!opener) return 'b'
  // Functions that the workbook defines itself may do anything with a range.
  const isKnown = opener === '{' || fileSignatures.has(opener)
  return isKnown ? fileSignatures.getArgumentKind(opener, argument) : 'r'
}

function findEnds(tokens: readonly Token[]): ReadonlyMap<number, number> {
  const ends = new Map<number, number>()
  const open: number[] = []
  for (const [at, { symbol }] of tokens.entries()) {
    if (symbol === '(') open.push(at)
    else if (symbol === ')' && open.length > 0) ends.set(open.pop()!, at)
  }
  return ends
}
