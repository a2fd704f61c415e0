/**
 * The pieces of a code: quoted texts, blocks in brackets, signs with the character that they are for, numbers, dates and
 * times, halves of the day, decimals that no digit stands before (of seconds, or of a number like ".00"), and all other
 * characters one by one.
 */
const pieces =
  /"[^"]*"?|\[[^\]]*\]?|[_*\\].?|[0#?][-0#?.,%E+/ ]*|[YMDHSymdhs][YMDHSymdhs:/]*|AM\/PM|A\/P|\.0*|./gs

/** A part of a date or time, or the time that has passed, as in "[h]": the decimals behind it are those of seconds. */
const datePiece = /^(?:[AYMDHSymdhs]|\[[HMShms]+\]$)/

/** The code with one more decimal in each number that it shows. Fractions and seconds stay. */
export function increaseDecimal(code: string): string {
  return rewrite(code, addDecimal, piece => (piece === '.' ? piece : `${piece}0`))
}

/** The code with one decimal less. */
export function decreaseDecimal(code: string): string {
  return rewrite(code, dropDecimal, piece => (piece.length > 2 ? piece.slice(0, -1) : ''))
}

function rewrite(
  code: string,
  changeNumber: (piece: string) => string,
  changeDecimals: (piece: string) => string,
): string {
  let dateSeen = false
  let rewritten = ''
  for (const piece of code.match(pieces) ?? []) {
    if (datePiece.test(piece)) dateSeen = true
    if (/^[0#?]/.test(piece)) rewritten += changeNumber(piece)
    else if (piece.startsWith('.') && !dateSeen) rewritten += changeDecimals(piece)
    else rewritten += piece
  }
  return rewritten
}

function addDecimal(piece: string): string {
  if (piece.includes('/')) return piece
  if (piece.includes('.')) return piece.replace(/\.[0#?]+/, '$&0')
  return piece.replace(/[0#?,]*[0#?]/, '$&.0')
}

function dropDecimal(piece: string): string {
  return piece.replace(/\.([0#?]+)/, (_, decimals: string) =>
    decimals.length > 1 ? `.${decimals.slice(0, -1)}` : '',
  )
}
