import { measuringContext } from './measuring-context.ts'

/** Whether the device has a font of this name. True where that can't be found out. */
export function hasFont(name: string, px = 72): boolean {
  const context = measuringContext()
  if (!context) return true
  const quoted = `"${name.replace(/["\\\n]/g, '')}"`
  // A font that is missing leaves the text as wide as the next one in the list makes it.
  const width = (families: string): number => {
    context.font = `${px}px ${families}`
    return context.measureText('mmmmwwwlllii10').width
  }
  return ['monospace', 'serif'].some(other => width(`${quoted}, ${other}`) !== width(other))
}
