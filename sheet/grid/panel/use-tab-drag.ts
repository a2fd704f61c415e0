import { onBeforeUnmount, type ShallowRef, shallowRef } from 'vue'
import { isRightToLeft } from '#kit/core/dom/is-right-to-left.ts'
import type { TabRecord } from './tab-record.ts'

/** px that the pointer must go before a press becomes a drag */
const dragDistance = 10
/** px by which a tab may miss the edge of another one */
const reach = 10
/** ms between two steps of a strip that scrolls under the dragged tab */
const scrollInterval = 100

interface DragActions {
  scrollBy(distance: number): void
  drop(sheetId: string, targetId: string): void
}

/** Moves a tab to another place. The tab itself stays where it is until it is dropped. */
export function useTabDrag(
  strip: ShallowRef<HTMLElement | null>,
  /** those that the strip's elements show, in their order */
  getTabs: () => readonly TabRecord[],
  actions: DragActions,
) {
  const dragged = shallowRef<TabRecord | null>(null)
  /** px from the strip's left edge */
  const position = shallowRef(0)
  let ended: AbortController | undefined
  const scrollOn = steadily(actions.scrollBy)

  const end = (): void => {
    ended?.abort()
    ended = undefined
    scrollOn(0)
    dragged.value = null
  }

  const prepare = (event: MouseEvent): void => {
    const element = strip.value
    const items = element ? [...element.children] : []
    const pressed = items.findIndex(item => item.contains(event.target as Node))
    const tab = getTabs()[pressed]
    if (ended || !element || !tab) return
    const box = items[pressed]!.getBoundingClientRect()
    const offset = event.clientX - box.left
    ended = new AbortController()
    const { signal } = ended

    const move = ({ clientX }: MouseEvent): void => {
      if (!dragged.value && Math.abs(clientX - event.clientX) < dragDistance) return
      dragged.value = tab
      const frame = element.getBoundingClientRect()
      position.value = clientX - offset - frame.left
      const beyond = position.value + box.width - frame.width
      scrollOn(position.value < 0 ? position.value : Math.max(beyond, 0))
    }
    const release = (): void => {
      // The strip may have scrolled to other tabs since the press.
      const target = dragged.value && findTarget(element, getTabs(), tab, position.value, box.width)
      if (target) actions.drop(tab.sheetId, target.sheetId)
      end()
    }
    document.addEventListener('mousemove', move, { signal })
    document.addEventListener('mouseup', release, { signal })
  }

  onBeforeUnmount(end)
  return { dragged, position, prepare }
}

/** Repeats a step of so many px until it is told another one; 0 ends it. */
function steadily(scrollBy: (distance: number) => void): (distance: number) => void {
  let scrolling: ReturnType<typeof setInterval> | undefined
  let last = 0
  return distance => {
    if (distance === last) return
    last = distance
    clearInterval(scrolling)
    if (distance === 0) return
    scrollBy(distance)
    scrolling = setInterval(() => scrollBy(distance), scrollInterval)
  }
}

/**
 * The tab whose place the dragged one takes, which is `position` px from the strip's left edge. A tab gives way once the
 * front of the dragged one has passed its middle. To a narrower one it also does once that lies over it, but for `reach`.
 */
function findTarget(
  strip: Element,
  tabs: readonly TabRecord[],
  tab: TabRecord,
  position: number,
  width: number,
): TabRecord | undefined {
  const isMirrored = isRightToLeft(strip)
  // px in the direction in which the tabs follow each other
  const toSpan = (left: number, right: number) =>
    isMirrored ? { start: -right, end: -left } : { start: left, end: right }
  const left = position + strip.getBoundingClientRect().left
  const { start, end } = toSpan(left, left + width)
  const spans = Array.from(strip.children, item => {
    const box = item.getBoundingClientRect()
    return toSpan(box.left, box.right)
  })
  const index = tabs.findIndex(({ sheetId }) => sheetId === tab.sheetId)
  const before = spans
    .slice(0, index)
    .findIndex(other => end < other.end + reach || start <= middleOf(other))
  if (before !== -1) return tabs[before]
  const after = spans.findLastIndex(
    (other, at) => at > index && (start > other.start - reach || end >= middleOf(other)),
  )
  return tabs[after]
}

const middleOf = ({ start, end }: { readonly start: number; readonly end: number }): number =>
  (start + end) / 2
