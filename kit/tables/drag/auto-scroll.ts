import type { PointerPosition } from './pointer-position.ts'

/** ms between two steps */
const stepTime = 100
/** How much of the pointer's distance from the edge one step scrolls */
const stepShare = 0.1

/** px beyond the nearer end; negative before the range, 0 within */
function distanceBeyond(position: number, start: number, end: number): number {
  if (position < start) return position - start
  return position > end ? position - end : 0
}

/** Scrolls an element while the pointer rests beyond its edges, faster the farther away it is. */
export class AutoScroll {
  #timer: ReturnType<typeof setInterval> | undefined

  follow(element: Element, { clientX, clientY }: PointerPosition): void {
    this.stop()
    const { left, right, top, bottom } = element.getBoundingClientRect()
    const dx = distanceBeyond(clientX, left, right) * stepShare
    const dy = distanceBeyond(clientY, top, bottom) * stepShare
    if (!dx && !dy) return
    const step = () => {
      element.scrollLeft += dx
      element.scrollTop += dy
    }
    step()
    this.#timer = setInterval(step, stepTime)
  }

  stop(): void {
    clearInterval(this.#timer)
  }
}
