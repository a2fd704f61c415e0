import Keymap from 'browserkeymap'

/** Runs when its key is pressed. Exactly false says: not handled, let others have the key. */
export type KeyBinding = (event: KeyboardEvent) => unknown

/**
 * Bindings by key name: "Esc", "Left", "PageDown", "Space", "Mod-Shift-G". "Mod" is Cmd on Apple
 * systems and Ctrl elsewhere.
 */
export type KeyBindings = Readonly<Record<string, KeyBinding>>

export type KeyMap = Keymap<KeyBinding>

export function createKeyMap(bindings: KeyBindings): KeyMap {
  return new Keymap(bindings)
}

/**
 * Gives the key to the first map that handles it, and tells whether one did. The browser's own
 * action for a handled key is cancelled.
 */
export function dispatchKey(
  event: KeyboardEvent,
  ...maps: readonly (KeyMap | null | undefined)[]
): boolean {
  const name = Keymap.keyName(event)
  if (name === null) return false
  const handled = maps.some(map => {
    const binding = map?.lookup(name)
    return binding !== undefined && binding(event) !== false
  })
  if (handled) event.preventDefault()
  return handled
}
