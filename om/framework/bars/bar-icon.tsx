/*
 * Draws the icons of the floating bars as inline SVG, with one path per name.
 */
import type { FunctionalComponent } from 'vue'

/** Strokes on a 24 by 24 ground. */
const drawings = {
  'icn-cursor-arrow': 'M6 3.5v14.2l3.7-3.4 2.5 5.7 2.6-1.1-2.5-5.6h5.2z',
  'icn-cursor-hand-tool':
    'M8 12V6.3a1.5 1.5 0 0 1 3 0V11 4.5a1.5 1.5 0 0 1 3 0V11 6a1.5 1.5 0 0 1 3 0v9c0 3.3-2.2 5.5-5.2 5.5-2.4 0-3.7-1-4.9-3l-2.6-4.4c-.9-1.6 1-2.9 2.2-1.6z',
  'icn-zoomout': 'M12 3.5a8.5 8.5 0 1 0 0 17 8.5 8.5 0 1 0 0-17M8 12h8',
  'icn-zoomin': 'M12 3.5a8.5 8.5 0 1 0 0 17 8.5 8.5 0 1 0 0-17M8 12h8M12 8v8',
} as const

/**
 * Taken from the keys above, so a new drawing extends the type by itself.
 */
export type BarIconName = keyof typeof drawings

export const BarIcon: FunctionalComponent<{ name: BarIconName }> = ({ name }) => (
  <svg viewBox="0 0 24 24" width="24" height="24" aria-hidden="true">
    <path d={drawings[name]} />
  </svg>
)
// Once name is declared, other attributes fall through to the svg. Undeclared, Vue would pass on
// only class, style and listeners.
BarIcon.props = ['name']
