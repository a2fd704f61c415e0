/** The host's list of the values that a cell may have. Keys reach it while somebody types. */
export interface ValidationListMenu {
  isVisible(): boolean
  /** The value that Enter takes, if any */
  readonly activeItem: unknown
  onUp(event: KeyboardEvent): void
  onDown(event: KeyboardEvent): void
  onEnter(event: KeyboardEvent): void
}

/** Answers whether the key was for the list. */
export function passToList(menu: ValidationListMenu | null, event: KeyboardEvent): boolean {
  if (!menu?.isVisible()) return false
  const { key } = event
  if (key === 'ArrowUp') menu.onUp(event)
  else if (key === 'ArrowDown') menu.onDown(event)
  else if (key === 'Enter' && menu.activeItem) menu.onEnter(event)
  else return false
  return true
}
