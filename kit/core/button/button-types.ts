export const buttonTypes = [
  '',
  'footbar',
  'dropdown',
  'styleless-dropdown',
  'styleless',
  'split',
  'border',
  'border-dropdown',
  'border-split',
  'footbar-border',
  'footbar-border-dropdown',
  'welcome',
  'round',
  'round-border',
] as const
export type ButtonType = (typeof buttonTypes)[number]

export const buttonSizes = ['normal', 'small'] as const
export type ButtonSize = (typeof buttonSizes)[number]

export const buttonDisplays = ['text', 'icon', 'icon-text'] as const
export type ButtonDisplay = (typeof buttonDisplays)[number]

/** The words in a type's name say what the button has. */
export interface ButtonTraits {
  readonly isStyleless: boolean
  /** an arrow beside the text */
  readonly hasArrow: boolean
  /** an arrow that is pressed by itself */
  readonly isSplit: boolean
  readonly hasBorder: boolean
}

export function traitsOf(type: ButtonType): ButtonTraits {
  return {
    isStyleless: type.includes('styleless'),
    hasArrow: type.includes('dropdown'),
    isSplit: type.includes('split'),
    hasBorder: type.includes('border'),
  }
}
