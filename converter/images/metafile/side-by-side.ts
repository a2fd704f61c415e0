/** Characters. Strips and the faces of surfaces have few corners. */
const longestPath = 200

/** Areas that are drawn one after the other, as programs do that cut a gradient into strips. */
export class SideBySide {
  /** of the last area */
  #corners: readonly string[] = []
  #fill = ''

  /**
   * Whether the area has an edge in common with the one before it, which has another colour: two corners, but not all.
   * Thick lines may be areas, too, and go on in their own colour.
   */
  adjoins(path: string, fill: string): boolean {
    const isOther = fill !== this.#fill
    this.#fill = fill
    const corners = path.length > longestPath ? [] : (path.match(/-?[\d.]+ -?[\d.]+/g) ?? [])
    const shared = corners.filter(corner => this.#corners.includes(corner)).length
    this.#corners = corners
    return isOther && shared > 1 && shared < corners.length
  }
}
