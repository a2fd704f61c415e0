import { computed, type Ref, reactive, shallowRef, watch } from 'vue'
import { followEnd, isAtEnd, veryEnd } from './follow-end.ts'

/** px */
export interface ScrollPosition {
  readonly left: number
  readonly top: number
}

/** The scroll state of an element, observable. The position is that of its last scroll event, or of the last call here. */
export interface Scrollable {
  readonly scrollEl: HTMLElement | null
  readonly scrollTop: number
  readonly scrollLeft: number
  readonly classes: readonly string[]
  /** Whether there is nothing further down. Reads the layout. */
  isAtEnd(): boolean
  /** Whether it was sent to the very end, and goes on to it as content is added. */
  isFollowingEnd(): boolean
  /**
   * Null keeps a coordinate; what lies beyond an end stops there. An infinite `top` is the very end, of what
   * is still to come, too.
   */
  scrollTo(left: number | null, top: number | null): void
  scrollBy(dx: number | null, dy: number | null): void
}

export function useScrollable(element: Ref<HTMLElement | null>): Scrollable {
  const scrollTop = shallowRef(0)
  const scrollLeft = shallowRef(0)

  const readPosition = (el: HTMLElement): void => {
    scrollTop.value = el.scrollTop
    scrollLeft.value = el.scrollLeft
  }

  let followingEnd: AbortController | null = null

  const moveTo = (left: number | null, top: number | null): void => {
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

  const scrollTo = (left: number | null, top: number | null): void => {
    if (top !== null) followingEnd?.abort()
    moveTo(left, top)
    if (top !== Number.POSITIVE_INFINITY || !element.value) return
    followingEnd = new AbortController()
    followEnd(element.value, followingEnd)
  }

  const scrollBy = (dx: number | null, dy: number | null): void => {
    if (dy) followingEnd?.abort()
    // Content that got shorter has moved the element already; its scroll event comes later.
    if (element.value) readPosition(element.value)
    moveTo(scrollLeft.value + (dx ?? 0), scrollTop.value + (dy ?? 0))
  }

  watch(
    element,
    (el, _old, onCleanup) => {
      if (!el) return
      const onScroll = () => readPosition(el)
      el.addEventListener('scroll', onScroll, { passive: true })
      onCleanup(() => el.removeEventListener('scroll', onScroll))
    },
    { immediate: true, flush: 'sync' },
  )
  const isNearScrollbar = usePointerNearScrollbar(element)

  return reactive({
    scrollEl: element,
    scrollTop,
    scrollLeft,
    classes: computed(() =>
      isNearScrollbar.value ? ['scrollable', 'highlight-scroller'] : ['scrollable'],
    ),
    isAtEnd: () => element.value !== null && isAtEnd(element.value),
    isFollowingEnd: () => followingEnd?.signal.aborted === false,
    scrollTo,
    scrollBy,
  })
}

/** From this share of the element's width or height on, the pointer counts as near a scroll bar. */
const nearScrollbar = 0.85

function usePointerNearScrollbar(element: Ref<HTMLElement | null>): Ref<boolean> {
  const isNear = shallowRef(false)
  watch(
    element,
    (el, _old, onCleanup) => {
      if (!el) return
      const onMove = (event: PointerEvent) => {
        // A finger has no scroll bar to find, and measuring would hold up a pinch.
        if (event.pointerType === 'touch') return
        const { left, top, width, height } = el.getBoundingClientRect()
        isNear.value =
          event.clientX - left > width * nearScrollbar ||
          event.clientY - top > height * nearScrollbar
      }
      el.addEventListener('pointermove', onMove, { passive: true })
      onCleanup(() => el.removeEventListener('pointermove', onMove))
    },
    { immediate: true, flush: 'sync' },
  )
  return isNear
}

function targetPosition(asked: number | null, current: number): number {
  if (asked === null || Number.isNaN(asked)) return current
  return Math.min(Math.max(0, asked), veryEnd)
}
