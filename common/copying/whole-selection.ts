/** The first and the last element near the view. */
export type SelectedEnds = readonly [Element, Element]

/**
 * The browser lays out all that is between the ends of its selection, which takes seconds in long texts. When all
 * of one is selected, it therefore only knows of what is near the view, and is told anew when something else comes
 * there.
 */
export class WholeSelection {
  /** What the browser has selected; null when not all is. */
  #ends: SelectedEnds | null = null
  #isFollowing = false

  /** `findEnds` gives null for a text that the browser may select as a whole. */
  constructor(
    private readonly root: Document,
    private readonly findEnds: () => SelectedEnds | null,
  ) {}

  /** All that there is, or null if something else is selected. */
  getRange(): Range | null {
    if (!this.#ends) return null
    const range = this.root.createRange()
    range.selectNodeContents(this.root.body)
    return range
  }

  /**
   * To be called when something else may have come near the view. The browser is told after the next frame, for which
   * it lays out what is there: told before, it does so at once, and for each step of a zoom.
   */
  follow(): void {
    if (!this.#ends || this.#isFollowing) return
    this.#isFollowing = true
    requestAnimationFrame(() => setTimeout(() => this.#catchUp()))
  }

  #catchUp(): void {
    this.#isFollowing = false
    // The text may be gone by now.
    if (this.#ends?.[0].isConnected) this.#select(this.findEnds())
  }

  onSelectStart(event: Event): void {
    this.#ends = null
    const { body } = this.root
    // Where people select all, that begins at the body. So does a mouse that is pressed beside everything.
    if (event.target !== body || body.matches(':active')) return
    const ends = this.findEnds()
    if (!ends) return
    event.preventDefault()
    this.#select(ends)
  }

  onSelectionChange(): void {
    if (!this.#ends) return
    const selection = this.root.getSelection()
    const [first, last] = this.#ends
    if (selection?.anchorNode === first && selection.focusNode === last) return
    // The person has selected nothing else where the elements have given way to newer ones.
    const newer = first.isConnected && last.isConnected ? null : this.findEnds()
    this.#ends = null
    this.#select(newer)
  }

  /** With Shift, the browser selects from where its selection begins, which has to be where all does. */
  onMouseDown(event: MouseEvent): void {
    const all = event.shiftKey && event.button === 0 ? this.getRange() : null
    if (!all) return
    this.#ends = null
    this.root.getSelection()?.collapse(all.startContainer, all.startOffset)
  }

  #select(ends: SelectedEnds | null): void {
    if (!ends) return
    const [first, last] = ends
    const selection = this.root.getSelection()
    const isKnown = first === this.#ends?.[0] && last === this.#ends[1]
    // The last element may have got more since, such as its text.
    const hasGrown = selection?.focusNode === last && selection.focusOffset < last.childNodes.length
    if (isKnown && !hasGrown) return
    this.#ends = ends
    selection?.setBaseAndExtent(first, 0, last, last.childNodes.length)
  }
}
