import { cssSides, wordOfSide } from './css-length.ts'
import { cssWords } from './css-words.ts'

const lineStyles: ReadonlySet<string> = new Set(
  'none hidden solid dashed dotted double inset outset ridge groove'.split(' '),
)
const lineWidth = /^(?:[\d.]|(?:thin|medium|thick)$)/

/**
 * A declaration of several things about borders, as one for each side and thing, such as "border-top-style". What it doesn't
 * name has its usual value again. Undefined for any other declaration.
 */
export function partsOfBorder(name: string, value: string): [string, string][] | undefined {
  if (!name.startsWith('border')) return undefined
  const [, part] = /^border-(style|width|color)$/.exec(name) ?? []
  if (part) {
    const words = cssWords(value)
    return cssSides.map(side => [`border-${side}-${part}`, wordOfSide(words, side) ?? ''])
  }
  const sides = name === 'border' ? cssSides : cssSides.filter(side => name === `border-${side}`)
  if (sides.length === 0) return undefined
  const words = cssWords(value)
  const style = words.find(word => lineStyles.has(word)) ?? 'none'
  const width = words.find(word => lineWidth.test(word)) ?? 'medium'
  const color = words.find(word => !lineStyles.has(word) && !lineWidth.test(word)) ?? 'currentcolor'
  return sides.flatMap((side): [string, string][] => [
    [`border-${side}-style`, style],
    [`border-${side}-width`, width],
    [`border-${side}-color`, color],
  ])
}

/** A line in it only takes room. */
export const unseenColor = 'transparent'
