import type { Properties } from './properties.ts'

/** Whether a line runs through the letters. Some programs name only its type. */
export function isStruck(look: Properties): boolean {
  const line = look.get('style:text-line-through-style') ?? look.get('style:text-line-through-type')
  return line !== undefined && line !== 'none'
}
