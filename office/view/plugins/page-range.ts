/** Some pages of a document by their indexes. Both ends belong to it. */
export interface PageRange {
  readonly startIndex: number
  readonly endIndex: number
}

export function covers(outer: PageRange, inner: PageRange): boolean {
  return outer.startIndex <= inner.startIndex && outer.endIndex >= inner.endIndex
}
