let canvas: HTMLCanvasElement | undefined

/** Measures what stands in a text field, in the size and family of the field's font. */
export function measureText(input: HTMLInputElement): TextMetrics | undefined {
  canvas ??= document.createElement('canvas')
  const context = canvas.getContext('2d')
  if (!context) return undefined
  const style = getComputedStyle(input)
  context.font = `${style.fontSize} ${style.fontFamily}`
  return context.measureText(input.value)
}
