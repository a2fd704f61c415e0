import { isSurrogate } from '#common/text/code-points.ts'
import * as errors from '../../../syntax/error-values.ts'
import { integer, text } from '../../evaluate/argument.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'

const westernLetters = new TextDecoder('windows-1252')

/** Letters and signs by their code in the character set of western systems: "•" is 149 there. */
const western = Array.from({ length: 256 }, (_, code) => westernLetters.decode(Uint8Array.of(code)))

export const fileLetters: FunctionFamily = {
  CHAR: defineFunction({
    args: [integer],
    call: code => (code > 0 && western[code]) || errors.value,
  }),
  CODE: defineFunction({
    args: [text],
    call(whole) {
      if (whole === '') return errors.value
      const code = western.indexOf(whole[0]!)
      return code === -1 ? whole.charCodeAt(0) : code
    },
  }),
  UNICHAR: defineFunction({
    args: [integer],
    call(code) {
      if (code <= 0 || code > 0x10ffff) return errors.value
      // Half a character, which no text can have alone
      return isSurrogate(code) ? errors.na : String.fromCodePoint(code)
    },
  }),
  UNICODE: defineFunction({
    args: [text],
    call: whole => whole.codePointAt(0) ?? errors.value,
  }),
  UPPER: defineFunction({
    args: [text],
    call: whole => whole.replace(/\p{Ll}/gu, toCapital),
  }),
  /** A letter is a capital unless another one stands right before it, as in "O'Neill-Özil". */
  PROPER: defineFunction({
    args: [text],
    call: whole => whole.toLowerCase().replace(/(?<![\p{Lu}\p{Ll}\p{Lt}])\p{Ll}/gu, toCapital),
  }),
}

/** "ß" has no capital of one letter, and stays. */
function toCapital(letter: string): string {
  const capital = letter.toUpperCase()
  return capital.length === letter.length ? capital : letter
}
