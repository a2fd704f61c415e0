/** "#RRGGBBAA" as the rgba() text that a canvas of any age reads; every other colour as it is. */
export function parseHexColor(color: string): string {
  if (!/^#[\da-f]{8}$/i.test(color)) return color
  const [red, green, blue, alpha = 0] = [1, 3, 5, 7].map(at =>
    Number.parseInt(color.slice(at, at + 2), 16),
  )
  return `rgba(${red},${green},${blue},${Math.round((alpha / 255) * 100) / 100})`
}

/** Whether a colour can stand in a style attribute: nothing but one hex or rgb() colour. */
export function isPlainColor(color: unknown): color is string {
  return typeof color === 'string' && /^(#[\da-f]{3,8}|rgba?\([\d\s.,%]*\))$/i.test(color)
}
