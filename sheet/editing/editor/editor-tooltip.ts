import './editor-tooltip.css'

/** px from the top of a panel, which is 24 px high, to the edited cell */
const distance = 28
/**
 * px from the corner of the grid: where the panel shows the result of a formula that is typed into the formula bar.
 * The page places the bar where it likes, and the panel doesn't follow it.
 */
const barPlace = { top: 55, left: 110 } as const

/** A small panel for the cell that is being edited */
export class EditorTooltip {
  readonly #panel = document.createElement('div')
  #isEnabled = true

  constructor(root: HTMLElement, className: string) {
    this.#panel.className = `editor-tooltip ${className}`
    this.#panel.hidden = true
    root.append(this.#panel)
  }

  /** px; 0 while it is hidden */
  getWidth(): number {
    return this.#panel.offsetWidth
  }

  isEnabled(): boolean {
    return this.#isEnabled
  }

  /** A page may do without it. */
  setEnable(isEnabled: boolean): void {
    this.#isEnabled = isEnabled
    if (!isEnabled) this.hide()
  }

  /** Shows the text above the edited cell, whose place is given in px of the grid. Without a text the panel hides. */
  showAboveEditor(text: string | null, top: number, left: number): void {
    this.#show(text, Math.max(top - distance, 0), left)
  }

  /** Shows the result of what is typed into the formula bar. Without a text the panel hides. */
  showAboveInput(text: string | null): void {
    this.#show(text, barPlace.top, barPlace.left)
  }

  /** Marks a panel that points to its input, for pages that draw an arrow. */
  setArrow(isShown: boolean): void {
    this.#panel.classList.toggle('tooltip-arrow', isShown)
  }

  hide(): void {
    this.#panel.hidden = true
  }

  destroy(): void {
    this.#panel.remove()
  }

  #show(text: string | null, top: number, left: number): void {
    const panel = this.#panel
    panel.hidden = !text || !this.#isEnabled
    if (panel.hidden) return
    panel.textContent = text
    panel.style.top = `${top}px`
    panel.style.left = `${left}px`
  }
}
