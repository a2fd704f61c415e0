/** The number that stands for no style. */
export const noStyle = 0xfff

/** The id of the style with this number. */
export function styleId(index: number): string {
  return `s${index}`
}
