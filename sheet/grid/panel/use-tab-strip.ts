import { nextTick, onBeforeUnmount, type ShallowRef, shallowRef, watch } from 'vue'
import type { TabRecord } from './tab-record.ts'

/** px for each turn of the wheel */
const wheelStep = 20
/** px of the strip that stay in view when a button scrolls it */
const keptWidth = 100

/** Scrolls the strip of tabs, and knows which way it can go. */
export function useTabStrip(
  strip: ShallowRef<HTMLElement | null>,
  getTabs: () => readonly TabRecord[],
) {
  const canScrollLeft = shallowRef(false)
  const canScrollRight = shallowRef(false)

  const refresh = (): void => {
    const element = strip.value
    if (!element) return
    const { scrollLeft, scrollWidth, clientWidth } = element
    canScrollLeft.value = scrollLeft > 0
    canScrollRight.value = scrollWidth - clientWidth - scrollLeft >= 1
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
    scrollBy(Math.sign(event.deltaY) * wheelStep)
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
  return { canScrollLeft, canScrollRight, scrollBy, scrollPage }
}
