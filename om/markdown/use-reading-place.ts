import { debounce } from 'es-toolkit'
import { nextTick, type Ref, watch } from 'vue'
import type { ScrollWrapperInstance } from '#om/framework/components/scroll-wrapper.tsx'
import type { Scrollable } from '#om/framework/components/scrollable.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { useMarkdownZoomStore } from './markdown-store.ts'
import {
  blockFrom,
  blocksWithPlace,
  type HeldPlace,
  sourceOffsetAt,
  sourceRange,
} from './rendering/source-place.ts'

/** The block at a line across the view: at its upper end, or between the fingers that zoom. */
interface ReadingPlace {
  readonly element: Element
  /** how much of the block, from 0 to 1, lies above the line */
  readonly share: number
  /** px from the line to the block, when it runs between two blocks */
  readonly gap: number
  /** px from the view's upper end to the line */
  readonly line: number
}

/** ms without scrolling after which the reader has a new place */
const restTime = 200

/** Runs `zoom`, which zooms the text, and moves the text that is held to `y`, in px of the screen. */
export type ZoomHeldText = (y: number, zoom: () => void) => void

interface PlaceKeeper {
  /** Keeps the place while the text's elements are replaced; null for a reader at the top. */
  holdPlace(): HeldPlace | null
  /** Runs `move`, which changes heights in the text, and scrolls so that the reader sees the same place as before. */
  holdStill(move: () => void): Promise<void>
  /** Takes hold of the text at `y`, in px of the screen. */
  holdTextAt(y: number): ZoomHeldText
}

/** Has the zoom and a turned phone, which wrap all lines anew, leave the text where the reader is. */
export function useReadingPlace(
  content: Ref<HTMLElement | null>,
  wrapper: Ref<ScrollWrapperInstance | null>,
): PlaceKeeper {
  const zoom = useMarkdownZoomStore()
  const view = useViewStore()
  let place: ReadingPlace | null = null
  /** where fingers want the text that they hold */
  let placeOfFingers: ReadingPlace | null = null

  const viewTop = ({ scrollEl }: Scrollable) =>
    scrollEl!.getBoundingClientRect().top + view.topInterval

  const keepPlace = (): void => {
    const scrollable = wrapper.value?.scrollable
    const isScrolled = content.value && scrollable?.scrollTop
    place = isScrolled ? findPlace(content.value!, viewTop(scrollable), 0) : null
  }
  const returnToPlace = (): void => {
    const scrollable = wrapper.value?.scrollable
    if (!place || !scrollable || !view.width) return
    const box = place.element.getBoundingClientRect()
    const top = box.top + place.share * box.height - place.gap - place.line
    scrollable.scrollBy(0, top - viewTop(scrollable))
  }

  watch(
    () => zoom.ratio,
    async () => {
      if (placeOfFingers) place = placeOfFingers
      else keepPlace()
      await nextTick()
      returnToPlace()
    },
  )
  const holdTextAt = (y: number): ZoomHeldText => {
    const top = viewTop(wrapper.value!.scrollable)
    const held = findPlace(content.value!, top, y - top)
    return (toY, zoomText) => {
      // Taken over when the new ratio is noticed above, which is before the next tick.
      placeOfFingers = held && { ...held, line: toY - top }
      zoomText()
      void nextTick().then(() => {
        placeOfFingers = null
      })
    }
  }
  // The width is known only after the lines have moved, so the place is kept beforehand.
  watch(() => wrapper.value?.scrollable.scrollTop, debounce(keepPlace, restTime))
  watch(() => view.width, returnToPlace)

  const holdStill = async (move: () => void): Promise<void> => {
    keepPlace()
    const isFollowingEnd = wrapper.value?.scrollable.isFollowingEnd()
    move()
    // The sheet gets its new height: nobody can scroll beyond the old one.
    await nextTick()
    if (!isFollowingEnd) returnToPlace()
  }
  const holdPlace = (): HeldPlace | null => {
    keepPlace()
    if (!place) return null
    const held = place
    const offset = sourceOffsetAt(held.element, viewTop(wrapper.value!.scrollable), held.share)
    return {
      offset,
      return: () => {
        const block = blockFrom(content.value!, offset)
        if (!block) return
        const { start, end } = sourceRange(block)
        place = { ...held, element: block, share: Math.min(1, (offset - start) / (end - start)) }
        returnToPlace()
      },
    }
  }
  return { holdPlace, holdStill, holdTextAt }
}

function findPlace(content: HTMLElement, viewTop: number, line: number): ReadingPlace | null {
  const top = viewTop + line
  const piece = [...content.querySelectorAll('.orli-om-md-piece')].find(reachesBelow(top))
  const reached = piece && blocksWithPlace(piece).filter(reachesBelow(top))
  const element =
    reached?.findLast(block => block.getBoundingClientRect().top <= top) ?? reached?.[0]
  if (!element) return null
  const box = element.getBoundingClientRect()
  const share = Math.max(0, (top - box.top) / box.height)
  return { element, share, gap: Math.max(0, box.top - top), line }
}

const reachesBelow = (y: number) => (element: Element) => element.getBoundingClientRect().bottom > y
