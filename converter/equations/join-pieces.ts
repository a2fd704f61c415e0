import { type EquationPiece, narrowRoom, signLike } from './equation-pieces.ts'

/** An "f" or "j" at either end leans over the space between the equation and the word beside it. */
export function withRoomForTail(
  piece: EquationPiece,
  index: number,
  { length }: readonly EquationPiece[],
): EquationPiece[] {
  const { text, look, drawn } = piece
  if (drawn || look.slant !== 'italic') return [piece]
  const room = (space: string) => ({ ...piece, look: signLike(look), text: space })
  const pieces = [piece]
  if (index === 0 && /^[fj]/.test(text)) pieces.unshift(room(narrowRoom))
  if (index === length - 1 && text.endsWith('f')) pieces.push(room(wordJoiner + hair + wordJoiner))
  return pieces
}

/** Browsers may end a line beside any drawing. Joiners keep drawings together with the letters of the same term. */
export function joinToDrawn(
  piece: EquationPiece,
  index: number,
  pieces: readonly EquationPiece[],
): EquationPiece[] {
  if (piece.drawn) {
    const { script, look } = piece
    return pieces[index - 1]?.drawn ? [{ text: wordJoiner, script, look }, piece] : [piece]
  }
  const before = pieces[index - 1]?.drawn && /^\S/.test(piece.text) ? wordJoiner : ''
  const after = pieces[index + 1]?.drawn && /\S$/.test(piece.text) ? wordJoiner : ''
  return [before || after ? { ...piece, text: before + piece.text + after } : piece]
}

/** No line ends beside it. */
export const wordJoiner = '\u2060'

/** the narrowest space */
export const hair = '\u200a'
