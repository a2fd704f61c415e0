import { type EquationPiece, signLike } from './equation-pieces.ts'

const indexSigns = {
  super: signMap('0123456789+\u2212=()in', '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁼⁽⁾ⁱⁿ'),
  sub: signMap('0123456789+\u2212=()aehijklmnoprstuvx', '₀₁₂₃₄₅₆₇₈₉₊₋₌₍₎ₐₑₕᵢⱼₖₗₘₙₒₚᵣₛₜᵤᵥₓ'),
}

/** From each sign to the small one at the same place. */
function signMap(plain: string, small: string): ReadonlyMap<string, string> {
  const signs = Array.from(small)
  return new Map(Array.from(plain, (sign, at) => [sign, signs[at]!]))
}

/** The index of an index: text has one level of them, so it is written in small signs, or after "^" or "_". */
export function innerIndex(
  pieces: readonly EquationPiece[],
  kind: 'super' | 'sub',
): EquationPiece[] {
  const signs = indexSigns[kind]
  const text = pieces.map(piece => piece.text).join('')
  const [first] = pieces
  if (!first || text === '') return []
  if (Array.from(text).every(sign => signs.has(sign))) {
    return pieces.map(piece => ({
      ...piece,
      text: Array.from(piece.text, sign => signs.get(sign)).join(''),
    }))
  }
  const sign = (text: string) => ({ ...first, text, look: signLike(first.look) })
  const caret = kind === 'super' ? '^' : '_'
  return text.length === 1 ? [sign(caret), ...pieces] : [sign(`${caret}(`), ...pieces, sign(')')]
}
