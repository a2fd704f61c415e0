import { NumberFormat } from './number-format.ts'

const alphabet = 'abcdefghijklmnopqrstuvwxyz'

/** After "z" comes "aa", then "bb": a letter is repeated, not combined with others. */
export class LetterNumberFormat extends NumberFormat {
  readonly lowerCase: boolean

  constructor(lowerCase: boolean) {
    super()
    this.lowerCase = lowerCase
  }

  override write(n: number): string {
    if (n === 0) return ''
    const place = (n - 1) % alphabet.length
    const letters = alphabet.charAt(place).repeat((n - 1 - place) / alphabet.length + 1)
    return this.lowerCase ? letters : letters.toUpperCase()
  }

  /** The empty text is 0, as `write` has it. */
  override read(text: string): number {
    if (text === '') return 0
    const letter = text.charAt(0)
    const place = alphabet.indexOf(letter.toLowerCase())
    if (!/^[a-z]$/i.test(letter) || text !== letter.repeat(text.length)) return Number.NaN
    return (text.length - 1) * alphabet.length + place + 1
  }
}
