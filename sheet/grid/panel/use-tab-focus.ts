import { nextTick, type ShallowRef, shallowRef } from 'vue'
import { arrowStep } from '#kit/core/dom/arrow-step.ts'
import type { TabRecord } from './tab-record.ts'

/** Leads the keyboard through the tabs, and brings them into view. */
export function useTabFocus(
  strip: ShallowRef<HTMLElement | null>,
  getTabs: () => readonly TabRecord[],
  /** those that the strip's elements show, in their order */
  getDrawnTabs: () => readonly TabRecord[],
  open: (sheetId: string) => void,
) {
  /** where the arrow keys have led */
  const focusedId = shallowRef<string>()

  const findElement = (sheetId: string | undefined): HTMLElement | undefined => {
    const index = getDrawnTabs().findIndex(tab => tab.sheetId === sheetId)
    return strip.value?.children[index] as HTMLElement | undefined
  }
  const reveal = (sheetId: string | undefined): void =>
    findElement(sheetId)?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
  const focusTab = async (tab: TabRecord | undefined): Promise<void> => {
    if (!tab) return
    focusedId.value = tab.sheetId
    await nextTick()
    findElement(tab.sheetId)?.focus()
    // The browser is content when a part of it shows.
    reveal(tab.sheetId)
  }
  const pressKey = (event: KeyboardEvent): void => {
    const index = [...strip.value!.children].indexOf(event.target as HTMLElement)
    const tab = getDrawnTabs()[index]
    if (!tab) return
    const step = arrowStep(event, strip.value!)
    const tabs = getTabs()
    if (step) void focusTab(tabs[tabs.indexOf(tab) + step])
    else if (event.key === 'Enter' || event.key === ' ') open(tab.sheetId)
    else return
    event.preventDefault()
  }
  return { focusedId, reveal, pressKey }
}
