import './grid-focus.css'

/**
 * Has the focus while cells are selected that can't be changed, so that keys reach the grid. It can't be
 * typed into, or phones would show their keyboard at every tap.
 */
export class GridFocus {
  readonly element = document.createElement('div')

  constructor() {
    const { element } = this
    element.className = 'selectabletext orliInput orli-sh-editor-comp readonly'
    element.tabIndex = 0
    element.inputMode = 'none'
    element.role = 'textbox'
    element.ariaReadOnly = 'true'
    element.ariaLive = 'polite'
  }

  focus(): void {
    this.element.focus({ preventScroll: true })
  }

  /** What a screen reader says of the selection. */
  describe(text: string): void {
    this.element.textContent = text
  }
}
