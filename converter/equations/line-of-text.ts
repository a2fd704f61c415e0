import type { EquationPiece } from './equation-pieces.ts'

/** An equation as people type it: "x^2", "a_(n+1)". */
export function lineOfText(pieces: readonly EquationPiece[]): string {
  let line = ''
  let index = ''
  let script: EquationPiece['script']
  const endIndex = () => {
    const sign = script === 'super' ? '^' : '_'
    if (index) line += sign + (Array.from(index).length > 1 ? `(${index})` : index)
    index = ''
  }
  for (const piece of pieces) {
    if (piece.script !== script) endIndex()
    script = piece.script
    const text = piece.drawn ? lineOfText(piece.drawn.instead()) : plain(piece.text)
    if (script) index += text
    else line += text
  }
  endIndex()
  return line
}

/** In one line, with semicolons between its rows, and without word joiners (U+2060), which only keep lines from breaking. */
const plain = (text: string) =>
  text === '\n' ? '; ' : text.replaceAll('\u2060', '').replace(/\s+/g, ' ')
