import type { KeyBinding, KeyBindings } from './key-map.ts'

/** Plus needs Shift on some keyboards. */
export const zoomKeyBindings = (zoomIn: KeyBinding, zoomOut: KeyBinding): KeyBindings => ({
  'Mod-=': zoomIn,
  'Mod-Shift-=': zoomIn,
  'Mod--': zoomOut,
})
