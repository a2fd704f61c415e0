/*
 * Makes links from addresses and asks for ranges of other workbooks. HYPERLINK completes and
 * checks its address and gives plain text if that fails, so the label is never lost. IMPORTRANGE
 * parses its range text before the evaluation context is asked for the values.
 */
import { parseUrl } from '#common/markup/parse-url.ts'
import { isSafeLink } from '#common/markup/safe-url.ts'
import { isAppLink } from '../../../model/plugin/link-address.ts'
import { deabsoluteToken } from '../../../syntax/absolute-references.ts'
import * as errors from '../../../syntax/error-values.ts'
import { isReferenceToken } from '../../../syntax/range-group-token.ts'
import { tokenizeFormula } from '../../../syntax/token-list.ts'
import { optional, text } from '../../evaluate/argument.ts'
import { HyperlinkValue } from '../../evaluate/eval-value.ts'
import {
  defineFunction,
  type FunctionFamily,
  type FunctionResult,
} from '../../evaluate/formula-function.ts'

export const linkFunctions: FunctionFamily = {
  HYPERLINK: defineFunction({
    args: [text, optional(text)],
    call(location, label) {
      // By convention, the function's own name is a mistake and no address.
      if (location === 'HYPERLINK' && !label) return errors.name
      const address = toAddress(location)
      return address ? new HyperlinkValue(label || location, address) : label || location
    },
  }),
  IMPORTRANGE: defineFunction({
    args: [text, text],
    size: 'evaluate',
    call(workbook, range) {
      if (!workbook || !range) return errors.na
      const tokens = tokenizeFormula(range)
      const token = tokens.get(0)
      // The text must be a single reference token. "A1+1" has several, and so gives #REF!.
      if (tokens.size() !== 1 || !isReferenceToken(token) || !token.isRange()) return errors.ref
      return this.getExternalRange(workbook, deabsoluteToken(token)) as FunctionResult
    },
  }),
}

/** Undefined for what a link mustn't open. */
function toAddress(location: string): string | undefined {
  if (isAppLink(location)) return location
  const address = /^(?:mailto|tel):|:\/\//i.test(location) ? location : `http://${location}`
  return parseUrl(address) && isSafeLink(address) ? address : undefined
}
