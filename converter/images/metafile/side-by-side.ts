/** Characters. Strips and the faces of surfaces have few corners. */
const longestPath = 200

/** Areas that are drawn one after the other, as programs do that cut a gradient into strips. */
export class SideBySide {
  /** of the last area */
  #corners: readonly string[] = []
  #fill = ''

  /**
   * Gives whether the area shares an edge with the one before it, which has another colour: two neighbouring corners, but
   * not all. Thick lines are areas, too, but aren't taken for strips: a line goes on in its own colour, and the corners of
   * one that is drawn along an edge lie beside that edge.
   */
  add(path: string, fill: string): boolean {
    const isOther = fill !== this.#fill
    this.#fill = fill
    const corners = path.length > longestPath ? [] : (path.match(/-?[\d.]+ -?[\d.]+/g) ?? [])
    const shared = corners.map(corner => this.#corners.includes(corner))
    this.#corners = corners
    const hasEdge = shared.some((isShared, at) => {
      const next = (at + 1) % corners.length
      return isShared && shared[next] && corners[at] !== corners[next]
    })
    return isOther && hasEdge && shared.includes(false)
  }
}
