import { computed, type ShallowRef } from 'vue'
import { measureTextWidth } from '#office/text/measuring/text-width.ts'
import type { TabRecord } from './tab-record.ts'
import type { StripPart } from './use-tab-strip.ts'

/** Up to so many tabs are all drawn. A file may have thousands, and each takes a tenth of a millisecond. */
const mostDrawn = 200
/** px, as in the style sheet */
const widest = 240
/** px beside a title: padding and border */
const sideWidth = 30

export interface DrawnTab {
  readonly tab: TabRecord
  /** What keeps the tab where it stands among those that aren't drawn. */
  readonly style?: { readonly width: string; readonly marginInlineStart: string }
}

/**
 * Of many tabs, those near the view. Some more are always drawn: the last, which gives the strip its
 * length, and the given ones, which have the focus or will be scrolled to.
 */
export function useDrawnTabs(
  strip: ShallowRef<HTMLElement | null>,
  nearPart: ShallowRef<StripPart>,
  getTabs: () => readonly TabRecord[],
  getKept: () => readonly (string | undefined)[],
) {
  /**
   * px from the start of the strip to that of each tab and to the end. None where all are drawn, nor before the strip is in
   * the page.
   */
  const edges = computed(() =>
    strip.value && getTabs().length > mostDrawn ? measureEdges(strip.value, getTabs()) : null,
  )
  return computed((): readonly DrawnTab[] => {
    const tabs = getTabs()
    if (!edges.value) return tabs.slice(0, mostDrawn).map(tab => ({ tab }))
    const { start, end } = nearPart.value
    const kept = new Set(getKept())
    const drawn: DrawnTab[] = []
    let drawnEnd = 0
    for (const [at, tab] of tabs.entries()) {
      const [from, to] = [edges.value[at]!, edges.value[at + 1]!]
      const isNear = to > start && from < end
      if (!isNear && at < tabs.length - 1 && !kept.has(tab.sheetId)) continue
      const style = { width: `${to - from}px`, marginInlineStart: `${from - drawnEnd}px` }
      drawn.push({ tab, style })
      drawnEnd = to
    }
    return drawn
  })
}

/** Tabs are as wide as they are when active, so that none moves when another one opens. */
function measureEdges(strip: HTMLElement, tabs: readonly TabRecord[]): readonly number[] {
  const { fontSize, fontFamily } = getComputedStyle(strip)
  const font = `600 ${fontSize} ${fontFamily}`
  // Thousands of titles have few letters between them, and measuring each title takes a browser seconds.
  const letterWidths = new Map<string, number>()
  const widthOf = (letter: string): number => {
    const width = letterWidths.get(letter) ?? measureTextWidth(letter, font)
    letterWidths.set(letter, width)
    return width
  }
  const edges = [0]
  for (const { title } of tabs) {
    const room = widest - sideWidth
    let width = 0
    for (const letter of title) {
      width += widthOf(letter)
      if (width >= room) break
    }
    edges.push(edges.at(-1)! + Math.ceil(Math.min(width, room)) + sideWidth)
  }
  return edges
}
