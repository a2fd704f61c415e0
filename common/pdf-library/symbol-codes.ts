import { signsOf } from '../fonts/signs-of.ts'

/**
 * For a font that draws signs in the places of letters, such as ticks, and that the file doesn't bring along: the
 * Unicode character for each of its codes.
 */
export function symbolCodes(font: string): number[] | undefined {
  // `ABCDEF+Wingdings-Regular`
  const signs = signsOf(font.replace(/^[A-Z]{6}\+|-.*/g, ''))
  if (!signs) return undefined
  const codes: number[] = []
  signs.forEach((sign, index) => {
    codes[index + 0x20] = sign.codePointAt(0)!
  })
  return codes
}
