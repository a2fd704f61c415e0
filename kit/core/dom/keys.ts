import { isMac } from '#common/browser.ts'

/*
 * Which key an event is about. Keys are told by name; the old numeric codes only serve events without
 * one, as some on-screen keyboards and scripts send them.
 */

export const KEY_CODES = {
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

export const isEnter = keyTest(['Enter', 'enter'], KEY_CODES.enter)
export const isEsc = keyTest(['Escape', 'Esc', 'esc'], KEY_CODES.esc)
export const isTab = keyTest(['Tab'], KEY_CODES.tab)
export const isBackspace = keyTest(['Backspace', 'backspace'], KEY_CODES.backspace)
export const isDelete = keyTest(['Delete', 'delete'], KEY_CODES.delete)
export const isUpArrow = keyTest(['ArrowUp', 'Up', 'up'], KEY_CODES.up)
export const isDownArrow = keyTest(['ArrowDown', 'Down', 'down'], KEY_CODES.down)
export const isLeftArrow = keyTest(['ArrowLeft', 'Left', 'left'], KEY_CODES.left)
export const isRightArrow = keyTest(['ArrowRight', 'Right', 'right'], KEY_CODES.right)
export const isHome = keyTest(['Home', 'home'], KEY_CODES.home)
export const isEnd = keyTest(['End', 'end'], KEY_CODES.end)
export const isPageUp = keyTest(['PageUp', 'pageup'], KEY_CODES.pageup)
export const isPageDown = keyTest(['PageDown', 'pagedown'], KEY_CODES.pagedown)
export const isPrevArrow = isLeftArrow
export const isNextArrow = isRightArrow

/** Unlike the tests for one arrow, this one doesn't know the short names. */
export const isArrowKey = keyTest(
  ['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight'],
  KEY_CODES.up,
  KEY_CODES.down,
  KEY_CODES.left,
  KEY_CODES.right,
)

export function isSpace(event?: KeyboardEvent | null): boolean {
  if (!event) return false
  return event.code ? event.code === 'Space' : event.keyCode === KEY_CODES.space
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
