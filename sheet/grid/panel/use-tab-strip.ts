import { nextTick, onBeforeUnmount, type ShallowRef, shallowRef, watch } from 'vue'
import { isRightToLeft } from '#kit/core/dom/is-right-to-left.ts'
import type { TabRecord } from './tab-record.ts'

/** px for each turn of the wheel */
const wheelStep = 20
/** px of the strip that stay in view when a button scrolls it */
const keptWidth = 100
/** px on both sides of the view that count as near, so that a flicked strip comes to no empty place */
const nearWidth = 1000

/** px from where the first tab begins, which is on the right where the page reads that way */
export interface StripPart {
  readonly start: number
  readonly end: number
}

/** Scrolls the strip of tabs, and knows which way it can go. */
export function useTabStrip(
  strip: ShallowRef<HTMLElement | null>,
  getTabs: () => readonly TabRecord[],
) {
  const canScrollLeft = shallowRef(false)
  const canScrollRight = shallowRef(false)
  const nearPart = shallowRef<StripPart>({ start: 0, end: nearWidth })

  const refresh = (): void => {
    const element = strip.value
    if (!element) return
    const { scrollLeft, scrollWidth, clientWidth } = element
    const hidden = scrollWidth - clientWidth
    // From right to left, places in the strip are negative.
    const leftHidden = isRightToLeft(element) ? hidden + scrollLeft : scrollLeft
    canScrollLeft.value = leftHidden > 0
    canScrollRight.value = hidden - leftHidden >= 1
    nearPart.value = follow(nearPart.value, Math.abs(scrollLeft), clientWidth)
  }
  const scrollBy = (left: number, behavior: ScrollBehavior = 'instant'): void =>
    strip.value?.scrollBy({ left, behavior })
  const scrollPage = (direction: 1 | -1): void => {
    const width = strip.value?.clientWidth ?? 0
    scrollBy(direction * Math.max(width - keptWidth, keptWidth), 'smooth')
  }
  const turnWheel = (event: WheelEvent): void => {
    if (event.shiftKey || event.deltaY === 0) return
    event.preventDefault()
    const forwards = isRightToLeft(event.currentTarget as Element) ? -wheelStep : wheelStep
    scrollBy(Math.sign(event.deltaY) * forwards)
  }

  const sizes = new ResizeObserver(refresh)
  watch(strip, element => {
    sizes.disconnect()
    if (!element) return
    sizes.observe(element)
    element.addEventListener('scroll', refresh)
    element.addEventListener('wheel', turnWheel, { passive: false })
  })
  watch(getTabs, () => nextTick(refresh))
  onBeforeUnmount(() => sizes.disconnect())
  return { canScrollLeft, canScrollRight, nearPart, scrollBy, scrollPage }
}

/** The same part as long as it reaches far enough beyond the view. */
function follow(near: StripPart, start: number, width: number): StripPart {
  const least = nearWidth / 2
  const hasStart = near.start <= Math.max(0, start - least)
  if (hasStart && near.end >= start + width + least) return near
  return { start: start - nearWidth, end: start + width + nearWidth }
}
