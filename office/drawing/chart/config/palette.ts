const firstColor = '#509BE6'

/** A series without a colour of its own takes the entry at its index, starting over after the last. */
export const chartSeriesPalette: readonly string[] = [
  firstColor,
  '#FFC100',
  '#F26166',
  '#AD70CC',
  '#4DBF4D',
  '#FF8F3D',
  '#8E6F69',
  '#00B6CE',
  '#E25FBC',
  '#4D5FFF',
  '#27D790',
  '#3B8795',
]

export function paletteColor(palette: readonly string[], index: number): string {
  return palette[index % palette.length] ?? firstColor
}
