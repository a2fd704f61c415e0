import { isMac } from '#common/browser.ts'

/*
 * Which key an event is about. Keys are told by name: the standard one ("ArrowUp"), the short one of
 * old browsers ("Up"), or that in lower case, which events made by apps may carry. The old numeric codes
 * only serve events without a name, as some on-screen keyboards and scripts send them.
 */

export const keyCodes = {
  enter: 13,
  tab: 9,
  delete: 46,
  esc: 27,
  space: 32,
  up: 38,
  down: 40,
  left: 37,
  right: 39,
  end: 35,
  home: 36,
  backspace: 8,
  insert: 45,
  pageup: 33,
  pagedown: 34,
} as const

function keyTest(names: readonly string[], ...codes: readonly number[]) {
  return (event: KeyboardEvent): boolean =>
    event.key ? names.includes(event.key) : codes.includes(event.keyCode)
}

export const isEnter = keyTest(['Enter', 'enter'], keyCodes.enter)
export const isEsc = keyTest(['Escape', 'Esc', 'esc'], keyCodes.esc)
export const isTab = keyTest(['Tab'], keyCodes.tab)
export const isBackspace = keyTest(['Backspace', 'backspace'], keyCodes.backspace)
export const isDelete = keyTest(['Delete', 'delete'], keyCodes.delete)
export const isUpArrow = keyTest(['ArrowUp', 'Up', 'up'], keyCodes.up)
export const isDownArrow = keyTest(['ArrowDown', 'Down', 'down'], keyCodes.down)
export const isLeftArrow = keyTest(['ArrowLeft', 'Left', 'left'], keyCodes.left)
export const isRightArrow = keyTest(['ArrowRight', 'Right', 'right'], keyCodes.right)
export const isHome = keyTest(['Home', 'home'], keyCodes.home)
export const isEnd = keyTest(['End', 'end'], keyCodes.end)
export const isPageUp = keyTest(['PageUp', 'pageup'], keyCodes.pageup)
export const isPageDown = keyTest(['PageDown', 'pagedown'], keyCodes.pagedown)
/** Other names, for apps. They don't follow the direction of the text: `arrowStep` does. */
export const isPrevArrow = isLeftArrow
export const isNextArrow = isRightArrow

/** Unlike the tests for one arrow, this one doesn't know the short names. */
export const isArrowKey = keyTest(
  ['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight'],
  keyCodes.up,
  keyCodes.down,
  keyCodes.left,
  keyCodes.right,
)

/** By its place on the keyboard, unlike all others: its name is a blank, or "Spacebar" in old browsers. */
export function isSpace(event?: KeyboardEvent | null): boolean {
  if (!event) return false
  return event.code ? event.code === 'Space' : event.keyCode === keyCodes.space
}

interface Modifiers {
  readonly shiftKey: boolean
  readonly ctrlKey: boolean
  readonly metaKey: boolean
}

export function isShift(event?: Modifiers | null): boolean {
  return event?.shiftKey ?? false
}

/** The key that goes with shortcuts: Command on a Mac, Ctrl elsewhere. */
export function isCtrl(event?: Modifiers | null): boolean {
  return (isMac ? event?.metaKey : event?.ctrlKey) ?? false
}

export function isKeyInCharacters(event: KeyboardEvent, keys: readonly string[]): boolean {
  return keys.includes(event.key)
}
