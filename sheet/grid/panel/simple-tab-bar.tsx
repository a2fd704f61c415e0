import { defineComponent, nextTick, type PropType, shallowRef, watch } from 'vue'
import { isCtrl } from '#kit/core/dom/keys.ts'
import { isContextClick } from '../../shared/context-click.ts'
import { TabItem } from './tab-item.tsx'
import type { TabRecord } from './tab-record.ts'
import { type DrawnTab, useDrawnTabs } from './use-drawn-tabs.ts'
import { useTabDrag } from './use-tab-drag.ts'
import { useTabFocus } from './use-tab-focus.ts'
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
    const getTabs = () => props.visibleTabs
    // Asked only later: which tabs are drawn depends on the focus and the drag, which ask for them.
    const getDrawnTabs = () => drawnTabs.value.map(({ tab }) => tab)
    /** Asked for last. Becomes active when its sheet is there, unless another is asked for meanwhile. */
    let awaitedId: string | undefined
    const open = (sheetId: string): void => {
      awaitedId = sheetId
      emit('update-active', sheetId)
    }
    const { canScrollLeft, canScrollRight, nearPart, scrollBy, scrollPage } = useTabStrip(
      strip,
      getTabs,
    )
    const { focusedId, reveal, pressKey } = useTabFocus(strip, getTabs, getDrawnTabs, open)
    const drag = useTabDrag(strip, getDrawnTabs, {
      scrollBy,
      drop: (sheetId, targetId) => emit('drag-drop', sheetId, targetId),
    })
    const drawnTabs = useDrawnTabs(strip, nearPart, getTabs, () => [
      props.activeId,
      focusedId.value,
      drag.dragged.value?.sheetId,
    ])
    const { selected, isSelected, follow, toggle, selectUpTo } = useTabSelection(
      getTabs,
      () => props.activeId,
    )
    const scrollToActive = (): void => reveal(props.activeId)
    watch(
      () => props.activeId,
      async activeId => {
        awaitedId = undefined
        if (!activeId) return
        follow(activeId)
        await nextTick()
        scrollToActive()
      },
    )
    expose({ scrollToActive })

    const press = (event: MouseEvent, { sheetId }: TabRecord): void => {
      if (isContextClick(event)) return
      if (isCtrl(event)) toggle(sheetId)
      else if (event.shiftKey) selectUpTo(sheetId)
      else if (sheetId !== props.activeId || (awaitedId && sheetId !== awaitedId)) open(sheetId)
      if (!props.readonly && props.visibleTabs.length > 1) drag.prepare(event)
      event.preventDefault()
    }
    const openMenu = (event: MouseEvent, { sheetId }: TabRecord): void => {
      const sheetIds = isSelected(sheetId) ? selected.value : [sheetId]
      const target = isSelected(sheetId) ? props.activeId : sheetId
      if (target) emit('context-menu', event, target, sheetIds)
    }
    const listenersOf = (tab: TabRecord): object => ({
      onMousedown: (event: MouseEvent) => press(event, tab),
      onContextmenu: (event: MouseEvent) => openMenu(event, tab),
      onDblclick: () => props.readonly || emit('tab-dblclick', tab.sheetId),
    })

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
      const isScrollable = canScrollLeft.value || canScrollRight.value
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
            {isScrollable && renderScrollButton('left', canScrollLeft.value, () => scrollPage(-1))}
            {isScrollable && renderScrollButton('right', canScrollRight.value, () => scrollPage(1))}
            {slots.info && <div class="orli-o-sh-tab-info">{slots.info()}</div>}
          </div>
        </div>
      )
    }
  },
})

const renderScrollButton = (side: 'left' | 'right', isEnabled: boolean, scroll: () => void) => (
  // biome-ignore lint/a11y/noAriaHiddenOnFocusable: only the mouse needs it, as keys and screen readers reach every tab
  <button
    type="button"
    class={['orli-o-sh-tab-scroll', 'orli-sh-editor-comp', side]}
    orli-id={`icon-button-scroll-${side}-button`}
    tabindex={-1}
    aria-hidden="true"
    disabled={!isEnabled}
    onClick={scroll}
  />
)
