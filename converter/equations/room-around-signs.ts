import { type EquationPiece, narrowRoom } from './equation-pieces.ts'

/**
 * Signs between two sides of a formula; those of relations, and of sums, products and sets. Long rows of spaces before
 * them are looked at once, from their beginning. A star may also belong to the letter before it.
 */
const signs =
  /(?:(?<!\s)\s+)?([=<>≤≥≠≈≡≅∼∝→⇒⇔∈∉⊂⊆+\u2212±∓×÷·∙⋅∘∩∪∧∨⊕⊗∖≪≫≃≔←↔↦⇐⊃⊇]|∗(?![=≠≈≤≥<>,;)\]}]))\s*/gu

/** Between the parts of a list, such as "f(x,y)" */
const listSigns = /[,;]/g

/** Files keep no spaces: office programs leave room around signs, but not before a number or in an index. */
export function withRoom(piece: EquationPiece, before: string, after: string): EquationPiece {
  if (piece.script || piece.drawn) return piece
  const listed = piece.text.replace(listSigns, (sign, at: number) => {
    const next = piece.text[at + 1] ?? after
    const isInNumber = /^\d\d$/.test((piece.text[at - 1] ?? before) + next)
    return isInNumber || /[\s)\]}]/.test(next) ? sign : sign + narrowRoom
  })
  const text = listed.replace(signs, (_all, sign: string, at: number) => {
    const left = at > 0 ? listed[at - 1]! : before
    const isOwnSign = /^[+\u2212±∓]$/.test(sign) && /^$|[([{|,;=<>≤≥/\s\u2002\u2060]/.test(left)
    return isOwnSign ? sign : `\u2005${sign}\u2005`
  })
  return text === piece.text ? piece : { ...piece, text }
}

/** The last letter of what stands before a text; something drawn counts as one. */
export function letterBefore(piece: EquationPiece | undefined): string {
  if (piece?.drawn) return 'x'
  return piece?.text.at(-1) ?? ''
}

/** The first letter of what follows a text. */
export const letterAfter = (piece: EquationPiece | undefined): string =>
  piece?.drawn ? '' : (piece?.text[0] ?? '')

/** Whether the name of a function would run into what stands before it. */
export function needsSpace(before: string): boolean {
  return /[\p{L}\p{N})\]]/u.test(before)
}
