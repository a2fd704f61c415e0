import { DelayTimer } from '#common/waiting/delay-timer.ts'
import type { Coord } from '../../range/coord.ts'
import { isContextClick } from '../../shared/context-click.ts'

/** An element, a drawing or a cell. Cells are the same where their row and column are. */
type MouseTarget = object

/** ms from a press within which its release counts */
const pressTime = 1000
/** ms from one release to the next, of a double click */
const doubleClickTime = 500

/** Knows whether the button is held, and which release ends a double click on one cell or element. */
export class MouseStatus {
  #isDown = false
  #isDblClick = false
  #pressed: MouseTarget | undefined
  #released: MouseTarget | undefined
  readonly #pressTimer = new DelayTimer(() => {
    this.#pressed = undefined
  })
  readonly #releaseTimer = new DelayTimer(() => {
    this.#released = undefined
  })
  readonly #dblClickTimer = new DelayTimer(() => {
    this.#isDblClick = false
  })

  mouseDown(event: MouseEvent, target: MouseTarget): void {
    this.#isDown = true
    if (isContextClick(event)) return
    this.#pressed = target
    this.#pressTimer.delay(pressTime)
  }

  /** Without a target, the release is no part of a click. */
  mouseUp(event: MouseEvent, target?: MouseTarget): void {
    this.#isDown = false
    if (!target || isContextClick(event) || !isSameTarget(this.#pressed, target)) return
    if (isSameTarget(this.#released, target)) {
      this.#pressed = undefined
      this.#released = undefined
      this.#isDblClick = true
      this.#dblClickTimer.delay(0)
    } else {
      this.#released = target
      this.#releaseTimer.delay(doubleClickTime)
    }
  }

  isMouseDown(): boolean {
    return this.#isDown
  }

  /** Whether the release that is being handled ends a double click. To be asked before anything is awaited. */
  isDblClick(): boolean {
    return this.#isDblClick
  }

  destroy(): void {
    for (const timer of [this.#pressTimer, this.#releaseTimer, this.#dblClickTimer]) timer.cancel()
  }
}

function isSameTarget(one: MouseTarget | undefined, other: MouseTarget): boolean {
  if (one === other) return true
  if (!one || !isCell(one) || !isCell(other)) return false
  return one.row === other.row && one.col === other.col
}

function isCell(target: MouseTarget): target is Coord {
  return 'row' in target && 'col' in target
}
