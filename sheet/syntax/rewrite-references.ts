import { coordToLabel, type LabelCoord, labelToCoord } from './coord-labels.ts'
import * as errors from './error-values.ts'
import { isSameSheetName, toSheetPrefix } from './labels.ts'
import { isReferenceToken, type ReferenceToken } from './range-group-token.ts'
import { tokenizeFormula } from './token-list.ts'

/** What a formula shows in place of a reference to cells that are gone. */
export const lostReference = errors.ref.message

/**
 * The formula with each of its references, but not names, in the text that the callback gives. All other
 * text stays as it is.
 */
export function rewriteReferences(
  formula: string,
  rewrite: (token: ReferenceToken) => string,
): string {
  let text = ''
  for (const token of tokenizeFormula(formula)) {
    text += isReferenceToken(token) && token.isRange() ? rewrite(token) : token.getText()
  }
  return text
}

/** The cells or lines between the colons of a reference. */
export function getParts(token: ReferenceToken): LabelCoord[] {
  return token.getValue().split(':').map(labelToCoord)
}

/** The text of the reference with other parts, on the same sheet */
export function writeReference(token: ReferenceToken, parts: readonly LabelCoord[]): string {
  return token.getFullSheetName() + writeParts(parts)
}

export function writeParts(parts: readonly LabelCoord[]): string {
  return parts.map(coordToLabel).join(':')
}

/** Every reference to the sheet, and every name of it, follows its new name. */
export function renameSheetInFormula(formula: string, oldName: string, newName: string): string {
  const tokens = tokenizeFormula(formula)
  let isChanged = false
  for (const token of tokens) {
    if (!isReferenceToken(token) || !isSameSheetName(token.getSheetName(), oldName)) continue
    token.setSheetName(toSheetPrefix(newName))
    isChanged = true
  }
  return isChanged ? tokens.getText() : formula
}

export function namesSheet(formula: string, name: string): boolean {
  for (const token of tokenizeFormula(formula)) {
    if (isReferenceToken(token) && isSameSheetName(token.getSheetName(), name)) return true
  }
  return false
}
