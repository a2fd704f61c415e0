/*
 * Lays out the item views with the panels, toolbar and buttons around them, each drawn or left out
 * by what the stores say. Keys, wheel and hover go to the active item view, while copying, size
 * changes and keys it leaves go out on the bus. When the view becomes visible it first waits for
 * the page to be updated, then measures itself, then takes the focus. The stores are shared with
 * the rest of the viewer, so a change made there redraws this.
 */
import { computed, defineComponent, inject, nextTick, onMounted, shallowRef, watch } from 'vue'
import { bindControlToggle } from '../input/control-toggle.ts'
import { useConfigStore } from '../stores/config.ts'
import { useControlStore } from '../stores/control.ts'
import { useInfoStore } from '../stores/info.ts'
import { useItemStore } from '../stores/item.ts'
import { useViewStore } from '../stores/view.ts'
import { ItemState } from '../types/item-state.ts'
import { ViewerAction } from '../types/viewer-action.ts'
import { type EventBus, eventBusKey } from '../viewer/event-bus.ts'
import { OMFallbackPanel } from './fallback-panel.tsx'
import { useItemViews } from './item-views.tsx'
import { lateComponent } from './late-component.ts'
import { OMLoadingPanel } from './loading-panel.tsx'
import { OMMask } from './mask.tsx'
import { OMFloatingPanel, OMSearchPanel } from './type-panels.tsx'
import { useViewCssVars } from './view-css-vars.ts'
import { useViewKeys } from './view-keys.ts'
import '#kit/core/theme.css'
import './om-view.css'

// Parts that many hosts never show. They bring the component kit along.
const OMToolbar = lateComponent(async () => (await import('./toolbar/toolbar.tsx')).OMToolbar)
const OMControlButtons = lateComponent(
  async () => (await import('./control-buttons.tsx')).OMControlButtons,
)
const OMInfoPanel = lateComponent(async () => (await import('./info-panel.tsx')).OMInfoPanel)

/** The viewer's whole screen. It follows the stores and reports what the user does on the bus. */
export const OMView = defineComponent({
  name: 'OMView',
  setup(_props, { expose }) {
    // Whoever mounts the view must provide the bus.
    const bus = inject(eventBusKey)!
    const config = useConfigStore()
    const control = useControlStore()
    const info = useInfoStore()
    const item = useItemStore()
    const view = useViewStore()
    const cssVars = useViewCssVars()
    const holder = shallowRef<HTMLElement | null>(null)
    const itemArea = shallowRef<HTMLElement | null>(null)

    // The first drawing comes before the host's settings, which may do without the header.
    const wasShown = shallowRef(false)
    // `wasShown` never goes back to false, so the header isn't dropped when the viewer hides.
    const hasHeader = computed(() => wasShown.value && !config.hideHeader)
    // Hides the item views and also holds back the floating and search panels, so that none of
    // them shows over a spinner or a fallback.
    const isContentShown = computed(() => view.visibility && !view.loading && !view.fallback)
    const { activeItemView, renderItemViews } = useItemViews(isContentShown)
    // Gets the function and not its result: item views load late and change with the type, so the
    // active one has to be looked up at each key.
    const { onKeydown, onKeyup } = useViewKeys(activeItemView)

    // Does nothing before the holder is mounted. `preventScroll` keeps the page from jumping to
    // the viewer.
    const focus = (): void => holder.value?.focus({ preventScroll: true })
    expose({ focus })

    const reportSize = (): void => reportSizeOf(itemArea.value!, bus)
    // The item area exists only from here on. The observer reports once at the start and then
    // after each change of its size.
    onMounted(() => {
      bindControlToggle(itemArea.value!)
      new ResizeObserver(reportSize).observe(itemArea.value!)
    })
    watch(
      () => view.visibility,
      async () => {
        wasShown.value = true
        // Until this update the holder still has its `hidden` attribute, and a hidden element
        // neither has a size nor takes the focus.
        await nextTick()
        // Ends the run for a view that is closing, or that was closed again during the wait.
        if (!view.visibility) return
        // Files wait for the view's size. The observer speaks only once the page is drawn.
        reportSize()
        focus()
      },
    )

    const onContextmenu = (event: MouseEvent): void => {
      // `OM.preview` sets it for each file.
      const isAllowed = document.documentElement.dataset.omAllowContextMenu === 'true'
      // The browser's menu is suppressed by default: any value but exactly `true` counts as a no,
      // and only a touch selection is exempt.
      if (!isAllowed && !selectsByFinger(event)) event.preventDefault()
    }
    const onMouseenter = (): void => {
      // Both links may be absent: the item view may not be loaded yet, and one that is loaded need
      // not offer the method.
      if (config.highlight.redrawOnHover) activeItemView()?.redrawHighlights?.()
    }
    const onWheel = (event: WheelEvent): void => {
      // The state is read at each turn of the wheel, so a file that is still loading gets none of
      // them.
      if (item.state === ItemState.SUCCESS) activeItemView()?.handleWheel?.(event)
    }

    // The fallback is drawn beside the item views, not in their place, so they survive a failed
    // file. With a header the info panel is drawn even while closed; without one, only while it is
    // open.
    return () => (
      <div
        ref={holder}
        role="document"
        aria-label={item.filename ?? undefined}
        class={['holder', { 'holder-non-printable': !item.isActionEnabled(ViewerAction.PRINT) }]}
        style={cssVars.value}
        hidden={!view.visibility}
        tabindex={0}
        onContextmenu={onContextmenu}
        onKeydown={onKeydown}
        onKeyup={onKeyup}
        onCopy={(event: ClipboardEvent) => bus.emit('copy', event)}
        onMouseenter={onMouseenter}
      >
        <div class={['content', { 'info-shown': info.visible }]}>
          <div ref={itemArea} class="wrapper" onWheel={onWheel}>
            {renderItemViews()}
            {view.fallback && <OMFallbackPanel />}
          </div>
          <OMLoadingPanel />
          {hasHeader.value && <OMToolbar />}
          {control.showControl && (control.hasPrev || control.hasNext) && <OMControlButtons />}
          {control.showControl && isContentShown.value && item.state !== ItemState.THUMB && (
            <OMFloatingPanel />
          )}
          {isContentShown.value && <OMSearchPanel />}
        </div>
        {(info.visible || hasHeader.value) && <OMInfoPanel />}
        <OMMask />
      </div>
    )
  },
})

/** Android shows "Copy" beside selected words as the context menu. A long press that selects nothing gets no menu. */
const selectsByFinger = (event: MouseEvent): boolean =>
  event instanceof PointerEvent &&
  event.pointerType === 'touch' &&
  getSelection()?.isCollapsed === false

/** Keeps the view store's size that of the item area. */
function reportSizeOf({ offsetWidth: width, offsetHeight: height }: HTMLElement, bus: EventBus) {
  // The visibility watcher and the observer may both report the same size, and only the first
  // report counts: after 800 by 600, a second 800 by 600 returns early and emits nothing. The old
  // size is copied before the update, which would overwrite it, and the store is updated before
  // the event, so listeners already find the new size there.
  const view = useViewStore()
  const oldSize = { width: view.width, height: view.height }
  if (width === oldSize.width && height === oldSize.height) return
  const size = { width, height }
  view.updateSize(size)
  bus.emit('resize', { size, oldSize })
}
