import type { ValidationListMenu } from './validation-list-menu.ts'

/** Offers the functions that a typed name may become. */
export interface FormulaMenu {
  isExpanded(): boolean
  hasSelectableFormulas(): boolean
  selectPrev(): void
  selectNext(): void
  /** Takes the entry that is marked: the one who offers it puts it into the formula. */
  select(): void
  collapse(): void
  query(text: string): void
  /** The input that it belongs to from now on */
  align(input: HTMLElement): void
  /** For a formula that has only begun. Answers whether there is anything to show. */
  showAiItem(): boolean
}

/** Says what the function takes in whose brackets one types. */
export interface FormulaSyntaxTip {
  /** The argument that holds the caret counts from 0. */
  setState(name: string, argument: number): void
  /** An input of the page, such as the formula bar, stays where it is. */
  align(input: HTMLElement, isFixed: boolean): void
  collapse(): void
  isFocused(): boolean
}

/** What helps whoever types. Inputs that show the same text have it together, and a host may bring its own. */
export interface InputCompanions {
  formulaMenu: FormulaMenu | null
  formulaTip: FormulaSyntaxTip | null
  validMenu: ValidationListMenu | null
}
