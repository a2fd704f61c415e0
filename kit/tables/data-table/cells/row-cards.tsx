/*
 * Draws the table's currently visible rows as cards, passing them the table's methods and
 * settings, and keeps their folding and their elements in the table.
 */
import type { VNode } from 'vue'
import type { DataTableHost } from '../table-host.ts'
import { MobileRowCard } from './row-card.tsx'

/** The rows on a narrow screen, each as a card. */
export function rowCards(table: DataTableHost): VNode {
  const { getCellValue, getFieldSlotName, getHeaderTipSlotName, updateItem, cardStates } = table
  const methods = { getCellValue, getFieldSlotName, getHeaderTipSlotName, updateItem }
  return (
    <div class="mobile-body">
      <div role="none" style={table.tableOffsetStyle} onMouseleave={table.onMouseLeave}>
        {table.currentVisible.map(({ index, item }) => {
          // The same key identifies the card to Vue and its entry in `cardStates`, so a card that
          // is unmounted by scrolling finds its state again when its row returns.
          const key = table.keyOfRow(item)
          return (
            <MobileRowCard
              key={key}
              columns={table.activeColumns}
              value={item}
              index={index}
              {...methods}
              mobileRowCollapsible={table.mobileRowCollapsible}
              fieldAlignment={table.mobileFieldAlignment}
              wasExpanded={cardStates.get(key)}
              onRowclick={table.onMobileRowClick}
              onToggle={(expanded: boolean) => void cardStates.set(key, expanded)}
              {...elementHooks(table, index)}
            >
              {{ ...table.innerSlots() }}
            </MobileRowCard>
          )
        })}
      </div>
      {table.virtualScroll && <div style={table.virtualBodyStyle} />}
    </div>
  )
}

/** Tells the table the element of a card, by which it measures its height and scrolls to it. */
function elementHooks({ rowElements }: DataTableHost, index: number) {
  // Runs after updates as well as on mounting, because a card that stays mounted can get another
  // index.
  const tell = ({ el }: VNode) => {
    if (el instanceof HTMLElement) rowElements.set(index, el)
  }
  // Removes the entry by element rather than by index, since that index may belong to another card
  // by then.
  const forget = ({ el }: VNode) => {
    if (el instanceof HTMLElement) rowElements.delete(el)
  }
  return { onVnodeMounted: tell, onVnodeUpdated: tell, onVnodeBeforeUnmount: forget }
}
