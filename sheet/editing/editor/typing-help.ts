import type { FormulaRunList } from './formula/formula-run-list.ts'
import { findOpenFunction } from './formula/open-function.ts'
import type { FormulaMenu, InputCompanions } from './input-companions.ts'
import { passToList } from './validation-list-menu.ts'

/** Answers whether the key is for the functions, or the values, that are offered. */
export function passToMenus(
  { formulaMenu, validMenu }: InputCompanions,
  event: KeyboardEvent,
): boolean {
  if (event.shiftKey || event.altKey || event.ctrlKey || event.metaKey) return false
  const isUsed = formulaMenu?.isExpanded()
    ? chooseFunction(formulaMenu, event.key)
    : passToList(validMenu, event)
  if (!isUsed) return false
  event.preventDefault()
  event.stopPropagation()
  return true
}

function chooseFunction(menu: FormulaMenu, key: string): boolean {
  if (key === 'ArrowUp' && menu.hasSelectableFormulas()) menu.selectPrev()
  else if (key === 'ArrowDown' && menu.hasSelectableFormulas()) menu.selectNext()
  else if (key === 'Enter' || key === 'Tab') menu.select()
  else if (key === 'Escape') menu.collapse()
  else return false
  return true
}

/** Offers, below the input, the functions that the name at the caret may become. */
export function offerFunctions(
  menu: FormulaMenu,
  input: HTMLElement,
  formula: FormulaRunList | null,
  caret: number | undefined,
): void {
  const token = caret === undefined ? null : formula?.tokens.getTokenByPos(caret)?.token
  const name = token?.isFunction() || token?.isVariable() ? token.getText() : ''
  if (name) menu.query(name)
  const isShown = name || (formula?.getPlainText() === '=' && menu.showAiItem())
  if (isShown) menu.align(input)
  else menu.collapse()
}

/** Shows the arguments of the function around the caret, unless the menu of functions stands in the same place. */
export function showSyntax(
  { formulaMenu, formulaTip }: InputCompanions,
  input: HTMLElement,
  formula: FormulaRunList,
  caret: number,
  isFixed: boolean,
): void {
  const open = formulaMenu?.isExpanded() ? null : findOpenFunction(formula.tokens, caret)
  if (!open) {
    formulaTip?.collapse()
    return
  }
  formulaTip?.setState(open.name, open.argument)
  formulaTip?.align(input, isFixed)
}
