const ZOOM_PERCENTS = [50, 75, 100, 125, 150, 200, 300, 400] as const

/** ms */
const controlsTime = 2000
/** ms; the label goes once the buttons have begun to */
const labelTime = controlsTime + 2

interface ZoomElements {
  readonly container: HTMLElement
  readonly controls: HTMLElement
  readonly label: HTMLElement
  readonly zoomIn: HTMLElement
  readonly zoomOut: HTMLElement
}

/**
 * The two zoom buttons and the percentage label. Both fade after two seconds; while the buttons are
 * hidden, a tap on one only reveals them.
 */
export class ZoomControls {
  /** Index into ZOOM_PERCENTS. */
  #step = ZOOM_PERCENTS.indexOf(100)
  /** Runs exactly while the buttons are shown. */
  #controlsTimer: ReturnType<typeof setTimeout> | undefined
  #labelTimer: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly elements: ZoomElements,
    /** False while there is no document to zoom. */
    private readonly canZoom: () => boolean,
    private readonly onZoom: () => void,
  ) {
    elements.zoomIn.addEventListener('click', event => this.#press(event, 1))
    elements.zoomOut.addEventListener('click', event => this.#press(event, -1))
    elements.container.addEventListener('click', () => {
      if (this.#controlsTimer === undefined) this.#showControls()
      else this.#hideControls()
    })
  }

  get percent(): number {
    return ZOOM_PERCENTS[this.#step] as number
  }

  #press(event: Event, direction: 1 | -1): void {
    event.stopPropagation()
    const shown = this.#controlsTimer !== undefined
    this.#showControls()
    if (!shown) return
    this.#showLabel()
    if (!this.canZoom()) return
    this.#step = Math.min(Math.max(this.#step + direction, 0), ZOOM_PERCENTS.length - 1)
    this.elements.label.textContent = `${this.percent}%`
    this.onZoom()
  }

  #showControls(): void {
    clearTimeout(this.#controlsTimer)
    this.elements.controls.style.opacity = '1'
    this.#controlsTimer = setTimeout(() => this.#hideControls(), controlsTime)
  }

  #hideControls(): void {
    clearTimeout(this.#controlsTimer)
    this.#controlsTimer = undefined
    this.elements.controls.style.opacity = '0'
  }

  #showLabel(): void {
    clearTimeout(this.#labelTimer)
    const { classList } = this.elements.label
    classList.add('visible')
    this.#labelTimer = setTimeout(() => classList.remove('visible'), labelTime)
  }
}
