import type { FormulaFunction, FunctionFamily } from '../../evaluate/formula-function.ts'
import { textFunctions } from '../text/text.ts'
import { fileTexts } from './texts.ts'

/** Chinese, Japanese and Korean letters and signs */
const wide =
  '[\\u1100-\\u11ff\\u2e80-\\ua4cf\\uac00-\\ud7ff\\uf900-\\ufaff\\ufe30-\\ufe4f\\uff01-\\uff60\\uffe0-\\uffe6]'
const wideLetter = new RegExp(wide, 'g')
/** Stands behind each wide letter, for its second byte. */
const secondByte = '\0'
const letterOrHalf = new RegExp(`(${wide})${secondByte}|${wide}|${secondByte}`, 'g')

/** Text functions that count bytes, of which wide letters have two. A letter that is cut in half leaves a space. */
export const fileByteTexts: FunctionFamily = {
  LENB: countBytes(textFunctions.LEN!),
  LEFTB: countBytes(fileTexts.LEFT!),
  RIGHTB: countBytes(fileTexts.RIGHT!),
  MIDB: countBytes(textFunctions.MID!),
  FINDB: countBytes(textFunctions.FIND!),
  SEARCHB: countBytes(fileTexts.SEARCH!),
  REPLACEB: countBytes(textFunctions.REPLACE!),
}

function countBytes(target: FormulaFunction): FormulaFunction {
  return {
    ...target,
    call(...values) {
      const spread = values.map(one => (typeof one === 'string' ? spreadBytes(one) : one))
      const result = target.call.apply(this, spread)
      return typeof result === 'string' ? joinBytes(result) : result
    },
  }
}

function spreadBytes(text: string): string {
  return text.replace(wideLetter, letter => letter + secondByte)
}

function joinBytes(bytes: string): string {
  return bytes.replace(letterOrHalf, (_, whole?: string) => whole ?? ' ')
}
