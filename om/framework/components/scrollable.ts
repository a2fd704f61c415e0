import { computed, type Ref, reactive, shallowRef, watch } from 'vue'

/** The scroll state of an element: observable, and always the element's real position. */
export interface Scrollable {
  readonly scrollEl: HTMLElement | null
  readonly scrollTop: number
  readonly scrollLeft: number
  readonly classes: readonly string[]
  /** Whether there is nothing further down. Reads the layout. */
  isAtEnd(): boolean
  /** Null keeps a coordinate; what lies beyond an end stops there, so infinity is the very end. */
  scrollTo(left: number | null, top: number | null): void
  scrollBy(dx: number | null, dy: number | null): void
}

/** Larger than any content, and still a position that every browser takes. */
const veryEnd = 1_000_000_000

/** From this share of the element's width or height on, the pointer counts as near a scroll bar. */
const nearScrollbar = 0.85

export function useScrollable(element: Ref<HTMLElement | null>): Scrollable {
  const scrollTop = shallowRef(0)
  const scrollLeft = shallowRef(0)
  const pointerNearScrollbar = shallowRef(false)

  const readPosition = (el: HTMLElement): void => {
    scrollTop.value = el.scrollTop
    scrollLeft.value = el.scrollLeft
  }

  const scrollTo = (left: number | null, top: number | null): void => {
    const newLeft = targetPosition(left, scrollLeft.value)
    const newTop = targetPosition(top, scrollTop.value)
    const el = element.value
    if (el) {
      el.scrollTo({ left: newLeft, top: newTop, behavior: 'instant' })
      readPosition(el)
      return
    }
    scrollLeft.value = newLeft
    scrollTop.value = newTop
  }

  const isAtEnd = (): boolean => {
    const el = element.value
    // Positions may have fractions, heights are whole.
    return el !== null && el.scrollTop + el.clientHeight >= el.scrollHeight - 1
  }

  const scrollBy = (dx: number | null, dy: number | null): void => {
    // Content that got shorter has moved the element already; its scroll event comes later.
    if (element.value) readPosition(element.value)
    scrollTo(dx === null ? null : scrollLeft.value + dx, dy === null ? null : scrollTop.value + dy)
  }

  watch(
    element,
    (el, _old, onCleanup) => {
      if (!el) return
      const onScroll = () => readPosition(el)
      const onMove = (event: PointerEvent) => {
        // A finger has no scroll bar to find, and measuring would hold up a pinch.
        if (event.pointerType === 'touch') return
        pointerNearScrollbar.value =
          event.clientX > el.offsetWidth * nearScrollbar ||
          event.clientY > el.offsetHeight * nearScrollbar
      }
      el.addEventListener('scroll', onScroll, { passive: true })
      el.addEventListener('pointermove', onMove, { passive: true })
      onCleanup(() => {
        el.removeEventListener('scroll', onScroll)
        el.removeEventListener('pointermove', onMove)
      })
    },
    { immediate: true, flush: 'sync' },
  )

  return reactive({
    scrollEl: element,
    scrollTop,
    scrollLeft,
    classes: computed(() =>
      pointerNearScrollbar.value ? ['scrollable', 'highlight-scroller'] : ['scrollable'],
    ),
    isAtEnd,
    scrollTo,
    scrollBy,
  })
}

function targetPosition(asked: number | null, current: number): number {
  if (asked === null || Number.isNaN(asked)) return current
  return Math.min(Math.max(0, asked), veryEnd)
}
