import type { ValidationListMenu } from './validation-list-menu.ts'

/** Offers the functions that a typed name may become. */
export interface FormulaMenu {
  isExpanded(): boolean
  hasSelectableFormulas(): boolean
  selectPrev(): void
  selectNext(): void
  /** Chooses the marked entry. The menu itself puts it into the formula. */
  select(): void
  collapse(): void
  query(text: string): void
  /** The input that it belongs to from now on */
  align(input: HTMLElement): void
  /** For a formula that has only begun. Answers whether there is anything to show. */
  showAiItem(): boolean
}

/** Shows which arguments the function takes in whose brackets the caret is. */
export interface FormulaSyntaxTip {
  /** The argument that holds the caret counts from 0. */
  setState(name: string, argument: number): void
  /** An input of the page, such as the formula bar, stays where it is. */
  align(input: HTMLElement, isFixed: boolean): void
  collapse(): void
  isFocused(): boolean
}

/** Menus and tips for typing. Inputs that show the same text share them, and a host may bring its own. */
export interface InputCompanions {
  formulaMenu: FormulaMenu | null
  formulaTip: FormulaSyntaxTip | null
  validMenu: ValidationListMenu | null
}
