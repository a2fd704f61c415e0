/** An element of a drawing. Its names are those of SVG, without the prefixes that the file chose. */
export interface SvgElement {
  readonly name: string
  readonly attributes: ReadonlyMap<string, string>
  /** what style sheets and the element's own style say of it, by property */
  readonly style: ReadonlyMap<string, string>
  /** Texts stand only within elements that show them. */
  readonly children: readonly (SvgElement | string)[]
  /** ms that it takes to unpack the picture in it, if it has one */
  readonly pictureCost: number
}

export const noStyle: ReadonlyMap<string, string> = new Map()

export function childElements({ children }: SvgElement): SvgElement[] {
  return children.filter(child => typeof child !== 'string')
}
