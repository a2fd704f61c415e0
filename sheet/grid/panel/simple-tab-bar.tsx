import { defineComponent, nextTick, type PropType, shallowRef, watch } from 'vue'
import { arrowStep } from '#kit/core/dom/arrow-step.ts'
import { isContextClick } from '../../shared/context-click.ts'
import { isMac } from '../../shared/platform.ts'
import { TabItem } from './tab-item.tsx'
import type { TabRecord } from './tab-record.ts'
import { type DrawnTab, useDrawnTabs } from './use-drawn-tabs.ts'
import { useTabDrag } from './use-tab-drag.ts'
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
    const selected = shallowRef<readonly string[]>(props.activeId ? [props.activeId] : [])
    /** where the arrow keys have led */
    const focusedId = shallowRef<string>()
    /** Asked for last. Becomes active when its sheet is there, unless another is asked for meanwhile. */
    let awaitedId: string | undefined
    const { canScrollLeft, canScrollRight, nearPart, scrollBy, scrollPage } = useTabStrip(
      strip,
      () => props.visibleTabs,
    )
    const drawnTabs = useDrawnTabs(
      strip,
      nearPart,
      () => props.visibleTabs,
      () => [props.activeId, focusedId.value, drag.dragged.value?.sheetId],
    )
    const drag = useTabDrag(strip, () => drawnTabs.value.map(({ tab }) => tab), {
      scrollBy,
      drop: (sheetId, targetId) => emit('drag-drop', sheetId, targetId),
    })

    const findElement = (sheetId: string | undefined): HTMLElement | undefined => {
      const index = drawnTabs.value.findIndex(({ tab }) => tab.sheetId === sheetId)
      return strip.value?.children[index] as HTMLElement | undefined
    }
    const reveal = (element: HTMLElement | undefined): void =>
      element?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
    const scrollToActive = (): void => reveal(findElement(props.activeId))
    watch(
      () => props.activeId,
      async activeId => {
        awaitedId = undefined
        if (!activeId) return
        const hasAll = selected.value.length === props.visibleTabs.length
        if (hasAll || !selected.value.includes(activeId)) selected.value = [activeId]
        await nextTick()
        scrollToActive()
      },
    )

    const press = (event: MouseEvent, tab: TabRecord): void => {
      if (isContextClick(event)) return
      const { sheetId } = tab
      if (isMac ? event.metaKey : event.ctrlKey) toggle(sheetId)
      else if (event.shiftKey) selectUpTo(sheetId)
      else if (sheetId !== props.activeId || (awaitedId && sheetId !== awaitedId)) open(sheetId)
      if (!props.readonly && props.visibleTabs.length > 1) drag.prepare(event)
      event.preventDefault()
    }
    const open = (sheetId: string): void => {
      awaitedId = sheetId
      emit('update-active', sheetId)
    }
    const toggle = (sheetId: string): void => {
      if (sheetId === props.activeId) return
      selected.value = selected.value.includes(sheetId)
        ? selected.value.filter(id => id !== sheetId)
        : [...selected.value, sheetId]
    }
    const selectUpTo = (sheetId: string): void => {
      const ids = props.visibleTabs.map(tab => tab.sheetId)
      const ends = [ids.indexOf(sheetId), ids.indexOf(props.activeId ?? '')].sort((a, b) => a - b)
      if (ends[0] !== -1) selected.value = ids.slice(ends[0], ends[1]! + 1)
    }
    const openMenu = (event: MouseEvent, { sheetId }: TabRecord): void => {
      const isSelected = selected.value.includes(sheetId)
      const target = isSelected ? props.activeId : sheetId
      if (target) emit('context-menu', event, target, isSelected ? selected.value : [sheetId])
    }
    const pressKey = (event: KeyboardEvent): void => {
      const index = [...strip.value!.children].indexOf(event.target as HTMLElement)
      const tab = drawnTabs.value[index]?.tab
      if (!tab) return
      const step = arrowStep(event, strip.value!)
      if (step) void focusTab(props.visibleTabs[props.visibleTabs.indexOf(tab) + step])
      else if (event.key === 'Enter' || event.key === ' ') open(tab.sheetId)
      else return
      event.preventDefault()
    }
    const focusTab = async (tab: TabRecord | undefined): Promise<void> => {
      if (!tab) return
      focusedId.value = tab.sheetId
      await nextTick()
      const element = findElement(tab.sheetId)
      element?.focus()
      // The browser is content when a part of it shows.
      reveal(element)
    }
    expose({ scrollToActive })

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
        selected={selected.value.includes(tab.sheetId)}
        style={[style, drag.dragged.value?.sheetId === tab.sheetId && { visibility: 'hidden' }]}
        {...listenersOf(tab)}
      />
    )
    const renderScrollButton = (side: 'left' | 'right', canScroll: boolean) => (
      <button
        type="button"
        class={['orli-o-sh-tab-scroll', 'orli-sh-editor-comp', side]}
        orli-id={`icon-button-scroll-${side}-button`}
        tabindex={-1}
        disabled={!canScroll}
        onClick={() => scrollPage(side === 'left' ? -1 : 1)}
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
            {isScrollable && renderScrollButton('left', canScrollLeft.value)}
            {isScrollable && renderScrollButton('right', canScrollRight.value)}
            {slots.info && <div class="orli-o-sh-tab-info">{slots.info()}</div>}
          </div>
        </div>
      )
    }
  },
})
