import { cssFont, measuringContext } from '#common/measuring-context.ts'

/** How wide a letter is, in terms of its font's size, where nothing can be measured. */
const usualLetter = 0.47

/** By the font as a canvas is told it. A document has few fonts, and few letters in each. */
const known = new Map<string, Map<string, number>>()

/**
 * Gives the px of single letters. Words made of them are right but for a hair, and a long text is measured in no
 * time: whole words take a phone seconds.
 */
export function letterWidths(
  name: string,
  px: number,
  isBold: boolean,
): (letter: string) => number {
  const font = `${isBold ? 'bold ' : ''}${cssFont(px, name)}`
  const widths = known.get(font) ?? new Map<string, number>()
  known.set(font, widths)
  return letter => {
    let width = widths.get(letter)
    if (width === undefined) {
      width = measure(letter, font) ?? usualLetter * px
      widths.set(letter, width)
    }
    return width
  }
}

function measure(letter: string, font: string): number | undefined {
  const context = measuringContext()
  if (!context) return undefined
  context.font = font
  return context.measureText(letter).width
}
