/*
 * Draws the tab bar as a small Vue app from a snapshot of the workbook's sheets. Commands and
 * changes of the current sheet renew the snapshot, and choosing a tab calls the bridge.
 */
import { createApp, h, shallowRef } from 'vue'
import { type EditingDataBridge, SimpleTabBar } from '../../index.ts'

/** The sheets of the workbook, also those that come and go. */
export function mountSheetTabs(place: Element, bridge: EditingDataBridge): void {
  const workbook = bridge.getWorkbook()
  const read = () => ({
    readonly: true,
    activeId: workbook.getCurrentSheet()?.sheetId,
    visibleTabs: workbook
      .listSheets()
      .map(sheet => ({ sheetId: sheet.sheetId, title: sheet.getName(), color: '' })),
    'onUpdate-active': (sheetId: string) => void bridge.setCurrent(sheetId),
  })
  // A shallow ref redraws only when its whole value is replaced, so each update reads everything
  // anew.
  const props = shallowRef(read())
  const update = () => {
    props.value = read()
  }
  bridge.events.on('afterCommand', update)
  bridge.events.on('flush:current', update)
  createApp(() => h(SimpleTabBar, props.value)).mount(place)
}
