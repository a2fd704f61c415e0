const context = document.createElement('canvas').getContext('2d')

/** The character whose width the chart library takes for the height of a line. */
const lineHeightSample = '国'

/**
 * Text widths for the chart library. Where no font has its sample character, the replacement is so
 * narrow that every label would move up into what it stands below.
 */
export function measureText(text: string, font = '12px sans-serif'): { width: number } {
  if (text === lineHeightSample) {
    return { width: Number.parseFloat(/(?<![\d.])[\d.]+(?=px)/.exec(font)?.[0] ?? '12') }
  }
  if (!context) return { width: 0 }
  context.font = font
  return { width: context.measureText(text).width }
}
