import { isWholeArgument, type Token } from './token-frames.ts'

interface Bracket {
  readonly at: number
  /** In capitals; empty for mere parentheses. */
  readonly opener: string
  hasCommas: boolean
}

/** All arguments of these count alike, so the ranges of a union may stand beside the others. */
const listing: ReadonlySet<string> = new Set(
  `
  AVERAGE AVERAGEA COUNT COUNTA MAX MAXA MEDIAN MIN MINA PRODUCT STDEV STDEV.P STDEV.S STDEVP SUM SUMSQ
  VAR VAR.P VAR.S VARP
  `
    .trim()
    .split(/\s+/),
)

/** These look at numbers alone: the empty texts that `FLATTEN` gives for empty cells change nothing. */
const ranking: ReadonlySet<string> = new Set(
  'LARGE PERCENTILE PERCENTILE.INC QUARTILE QUARTILE.INC RANK RANK.AVG RANK.EQ SMALL'.split(' '),
)

/**
 * The engine has no several ranges as one: "SUM((A1:A3,C1),2)" is "SUM(A1:A3,C1,2)", and "LARGE((A1,C1),1)"
 * is "LARGE(FLATTEN(A1,C1),1)". Other unions stay as they are.
 */
export function spellUnions(tokens: readonly Token[]): readonly Token[] {
  const replaced = new Map<number, readonly Token[]>()
  const open: Bracket[] = []
  for (const [at, { symbol }] of tokens.entries()) {
    const last = open.at(-1)
    if (symbol === '(') {
      const before = tokens[at - 1]
      const opener = before?.symbol === 'FUNCTION' ? before.text.toUpperCase() : ''
      open.push({ at, opener, hasCommas: false })
    } else if (symbol === 'COMMA' && last) {
      last.hasCommas = true
    } else if (symbol === ')' && last) {
      open.pop()
      const around = open.at(-1)?.opener
      if (last.opener || !last.hasCommas || !around) continue
      if (!isWholeArgument(tokens, last.at, at)) continue
      if (listing.has(around)) replaced.set(last.at, []).set(at, [])
      if (ranking.has(around)) replaced.set(last.at, [flatten, tokens[last.at]!])
    }
  }
  return replaced.size > 0 ? tokens.flatMap((token, at) => replaced.get(at) ?? token) : tokens
}

const flatten: Token = { symbol: 'FUNCTION', text: 'FLATTEN' }
