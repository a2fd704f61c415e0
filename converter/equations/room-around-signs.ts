import { codePointBefore } from '#common/text/code-points.ts'
import { type EquationPiece, narrowRoom } from './equation-pieces.ts'

/**
 * Signs of relations, sums, products and sets, with the spaces around them. Spaces only match from the first of a row on:
 * trying each of them would take long. A star before another sign or a bracket belongs to the letter before it: "x∗)".
 */
const signs =
  /(?:(?<!\s)\s+)?([=<>≤≥≠≈≡≅∼∝→⇒⇔∈∉⊂⊆+\u2212±∓×÷·∙⋅∘∩∪∧∨⊕⊗∖≪≫≃≔←↔↦⇐⊃⊇]|∗(?![=≠≈≤≥<>,;)\]}]))\s*/gu

/** Between the parts of a list, such as "f(x,y)" */
const listSigns = /[,;]/g

/** a quarter of the letters' size */
const roomAtSigns = '\u2005'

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
    // as in "−3"
    const isOfNumber = /^[+\u2212±∓]$/.test(sign) && /^$|[([{|,;=<>≤≥/\s\u2002\u2060]/.test(left)
    return isOfNumber ? sign : roomAtSigns + sign + roomAtSigns
  })
  return text === piece.text ? piece : { ...piece, text }
}

/** Stands for a part that is drawn: signs have the same room beside it as beside a letter. */
export const drawnLetter = 'x'

/** The last letter of what stands before a text. */
export function letterBefore(piece: EquationPiece | undefined): string {
  if (piece?.drawn) return drawnLetter
  const text = piece?.text ?? ''
  return text && String.fromCodePoint(codePointBefore(text, text.length))
}

/** The first letter of what follows a text. */
export function letterAfter(piece: EquationPiece | undefined): string {
  if (piece?.drawn) return drawnLetter
  const [first = ''] = piece?.text ?? ''
  return first
}

/** Whether the name of a function would run into what stands before it. */
export function needsSpace(before: string): boolean {
  return /[\p{L}\p{N})\]]/u.test(before)
}
