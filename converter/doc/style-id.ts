/** The id of the style with this number. */
export function styleId(index: number): string {
  return `s${index}`
}
