/** In place of a style's number: there is none. */
export const noStyle = 0xfff

/** The id of the style with this number. */
export function styleId(index: number): string {
  return `s${index}`
}
