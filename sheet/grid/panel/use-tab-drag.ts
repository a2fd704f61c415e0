import { onBeforeUnmount, type ShallowRef, shallowRef } from 'vue'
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
  let scrolling: ReturnType<typeof setInterval> | undefined
  /** px for each step */
  let scrolled = 0

  const end = (): void => {
    ended?.abort()
    ended = undefined
    scrollStep(0)
    dragged.value = null
  }
  const scrollStep = (distance: number): void => {
    if (distance === scrolled) return
    scrolled = distance
    clearInterval(scrolling)
    if (distance === 0) return
    actions.scrollBy(distance)
    scrolling = setInterval(() => actions.scrollBy(distance), scrollInterval)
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
      scrollStep(position.value < 0 ? position.value : Math.max(beyond, 0))
    }
    const release = (): void => {
      if (dragged.value) {
        const left = position.value + element.getBoundingClientRect().left
        // The strip may have scrolled to other tabs since the press.
        const tabs = getTabs()
        const index = tabs.findIndex(({ sheetId }) => sheetId === tab.sheetId)
        const target = findTarget([...element.children], index, left, left + box.width)
        if (target !== undefined) actions.drop(tab.sheetId, tabs[target]!.sheetId)
      }
      end()
    }
    document.addEventListener('mousemove', move, { signal })
    document.addEventListener('mouseup', release, { signal })
  }

  onBeforeUnmount(end)
  return { dragged, position, prepare }
}

/** The tab whose place the dragged one takes. */
function findTarget(
  items: readonly Element[],
  index: number,
  left: number,
  right: number,
): number | undefined {
  const boxes = items.map(item => item.getBoundingClientRect())
  const before = boxes
    .slice(0, index)
    .findIndex(box => right < box.right + reach || left <= box.left + box.width / 2)
  if (before !== -1) return before
  for (let after = boxes.length - 1; after > index; after--) {
    const box = boxes[after]!
    if (left > box.left - reach || right >= box.left + box.width / 2) return after
  }
  return undefined
}
