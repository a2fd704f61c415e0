/*
 * Draws the tabs near the visible part of a strip and turns mouse and keys into requests to the
 * parent. It changes neither the active tab nor the order of the tabs: it emits events, and the
 * parent answers with new props. The state lies in the `use…` functions, which share the strip
 * element and getters for the tabs. Their order in `setup` matters, because the list of drawn tabs
 * depends on the focus and the drag, while both of these ask for that list.
 */
import { defineComponent, nextTick, type PropType, shallowRef, watch } from 'vue'
import { isCtrl } from '#kit/core/dom/keys.ts'
import { isContextClick } from '../../shared/context-click.ts'
import { TabItem } from './tab-item.tsx'
import type { TabRecord } from './tab-record.ts'
import { TabScrollButtons } from './tab-scroll-buttons.tsx'
import { type DrawnTab, useDrawnTabs } from './use-drawn-tabs.ts'
import { useTabDrag } from './use-tab-drag.ts'
import { useTabFocus } from './use-tab-focus.ts'
import { useTabOpening } from './use-tab-opening.ts'
import { useTabSelection } from './use-tab-selection.ts'
import { useTabStrip } from './use-tab-strip.ts'
import './tab-bar.css'

/** The tabs of the sheets, in a strip that scrolls. */
export const SimpleTabBar = defineComponent({
  name: 'SimpleTabBar',
  props: {
    visibleTabs: { type: Array as PropType<readonly TabRecord[]>, required: true },
    activeId: { type: String, default: undefined },
    readonly: Boolean,
  },
  emits: {
    'update-active': (_sheetId: string) => true,
    'context-menu': (_event: MouseEvent, _sheetId: string, _selected: readonly string[]) => true,
    'drag-drop': (_sheetId: string, _targetId: string) => true,
    'tab-dblclick': (_sheetId: string) => true,
  },
  setup(props, { emit, slots, expose }) {
    const strip = shallowRef<HTMLElement | null>(null)
    // Functions instead of values, since a value read once in `setup` would not follow later
    // props.
    const getTabs = () => props.visibleTabs
    // Asked only later: which tabs are drawn depends on the focus and the drag, which ask for them.
    const getDrawnTabs = () => drawnTabs.value.map(({ tab }) => tab)
    const getActiveId = () => props.activeId
    // Opening only emits. Until the parent passes the new `activeId`, the old tab is still the
    // active one, and `isOpen` must take the request under way into account.
    const { open, isOpen } = useTabOpening(getActiveId, id => emit('update-active', id))
    const { canScrollLeft, canScrollRight, nearPart, scrollBy, scrollPage } = useTabStrip(
      strip,
      getTabs,
    )
    const { focusedId, reveal, pressKey } = useTabFocus(strip, getTabs, getDrawnTabs, open)
    const drag = useTabDrag(strip, getDrawnTabs, {
      scrollBy,
      drop: (sheetId, targetId) => emit('drag-drop', sheetId, targetId),
    })
    // These three may lie far from the visible part, so they are named apart from it.
    // `getDrawnTabs` reads this constant and would throw if it were called before this statement
    // has run.
    const drawnTabs = useDrawnTabs(strip, nearPart, getTabs, () => [
      props.activeId,
      focusedId.value,
      drag.dragged.value?.sheetId,
    ])
    const { selected, isSelected, follow, toggle, selectUpTo } = useTabSelection(
      getTabs,
      getActiveId,
    )
    const scrollToActive = (): void => reveal(props.activeId)
    // Doesn't run for the first active tab, only for changes. The tab may not be drawn yet when
    // the id changes, so revealing it waits for the next render. It then reads `props.activeId`
    // again, so after two quick changes the later one counts.
    watch(getActiveId, async activeId => {
      if (!activeId) return
      follow(activeId)
      await nextTick()
      scrollToActive()
    })
    expose({ scrollToActive })

    const press = (event: MouseEvent, { sheetId }: TabRecord): void => {
      // The right button leaves the selection as it is, for `openMenu` to read.
      if (isContextClick(event)) return
      if (isCtrl(event)) toggle(sheetId)
      else if (event.shiftKey) selectUpTo(sheetId)
      else if (!isOpen(sheetId)) open(sheetId)
      // A press with Ctrl or Shift can begin a drag too. With a single tab there is nowhere to
      // drop it.
      if (!props.readonly && props.visibleTabs.length > 1) drag.prepare(event)
      // Keeps the browser from moving the focus to the button and from marking text during a drag.
      event.preventDefault()
    }
    const openMenu = (event: MouseEvent, { sheetId }: TabRecord): void => {
      // With A, B and C selected and A active, a click on C gives A as the target and all three
      // ids. A click on E outside the selection gives E alone.
      const sheetIds = isSelected(sheetId) ? selected.value : [sheetId]
      const target = isSelected(sheetId) ? props.activeId : sheetId
      if (target) emit('context-menu', event, target, sheetIds)
    }
    // `TabItem` declares none of these, so Vue passes them on to its button as plain DOM
    // listeners.
    const listenersOf = (tab: TabRecord): object => ({
      onMousedown: (event: MouseEvent) => press(event, tab),
      onContextmenu: (event: MouseEvent) => openMenu(event, tab),
      onDblclick: () => props.readonly || emit('tab-dblclick', tab.sheetId),
    })

    // The dragged tab turns invisible but keeps its room, while a copy of it floats at the
    // pointer's side of the strip.
    const renderTab = ({ tab, style }: DrawnTab) => (
      <TabItem
        key={tab.sheetId}
        title={tab.title}
        color={tab.color}
        {...(tab.highlight && { highlight: tab.highlight })}
        diff={tab.diff ?? false}
        disabled={tab.disabled ?? false}
        active={tab.sheetId === props.activeId}
        selected={isSelected(tab.sheetId)}
        style={[style, drag.dragged.value?.sheetId === tab.sheetId && { visibility: 'hidden' }]}
        {...listenersOf(tab)}
      />
    )
    return () => {
      const { dragged, position } = drag
      return (
        <div class="orli-o-sh-tab-bar">
          {slots.left?.({ btnCls: 'orli-o-sh-tab-scroll' })}
          <div
            class={[
              'orli-o-sh-tab-frame',
              { 'fade-left': canScrollLeft.value, 'fade-right': canScrollRight.value },
            ]}
          >
            <div
              ref={strip}
              class="orli-o-sh-tab-strip orli-sh-editor-comp"
              role="tablist"
              onKeydown={pressKey}
            >
              {drawnTabs.value.map(renderTab)}
            </div>
            {dragged.value && (
              <TabItem
                class="floating"
                title={dragged.value.title}
                color={dragged.value.color}
                active
                selected
                style={{ left: `${position.value}px` }}
              />
            )}
          </div>
          <div class={['orli-o-sh-tab-side', { 'with-info': slots.info }]}>
            {(canScrollLeft.value || canScrollRight.value) && (
              <TabScrollButtons
                canScrollLeft={canScrollLeft.value}
                canScrollRight={canScrollRight.value}
                scrollPage={scrollPage}
              />
            )}
            {slots.info && <div class="orli-o-sh-tab-info">{slots.info()}</div>}
          </div>
        </div>
      )
    }
  },
})
