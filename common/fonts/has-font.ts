import { measuringContext } from '../measuring-context.ts'
import { namedCssFont } from './css-font.ts'

/** Whether the device has a font of this name. True where that can't be found out. */
export function hasFont(name: string, px = 72): boolean {
  const context = measuringContext()
  if (!context) return true
  const width = (font: string): number => {
    context.font = font
    return context.measureText('mmmmwwwlllii10').width
  }
  // A font that is missing leaves the text as wide as the next one in the list makes it.
  const font = namedCssFont(px, name)
  return ['monospace', 'serif'].some(next => width(`${font}, ${next}`) !== width(`${px}px ${next}`))
}
