import { computed, defineComponent, type PropType, shallowRef, watch } from 'vue'
import type { UIBridge } from '../../model/workbook/ui-bridge.ts'
import { CopyPastePlugin } from '../clipboard/copy-paste-plugin.ts'
import { GridInstance } from '../grid-instance.ts'
import type { GridOptions } from '../grid-options.ts'
import { HighlightPlugin } from '../plugins/highlight-plugin.ts'
import { HotWrapper } from './hot-wrapper.tsx'
import { SimpleTabBar } from './simple-tab-bar.tsx'
import type { TabRecord } from './tab-record.ts'

/** The grid above the tabs of its sheets. */
export const HotPanel = defineComponent({
  name: 'HotPanel',
  props: {
    tabs: { type: Array as PropType<readonly TabRecord[]>, required: true },
    uiBridge: { type: Object as PropType<UIBridge>, required: true },
    hotOptions: { type: Object as PropType<GridOptions>, default: () => ({}) },
  },
  emits: { 'hot-change': (_hot: GridInstance | null) => true },
  setup(props, { emit, expose }) {
    const wrapper = shallowRef<{ hot: GridInstance | null } | null>(null)
    // The panel is the root of its app, whose props never change: `updateTabs` brings other tabs.
    const tabs = shallowRef(props.tabs)
    const activeId = shallowRef(props.tabs[0]?.sheetId)
    const hot = computed(() => wrapper.value?.hot ?? null)
    watch(hot, grid => emit('hot-change', grid))
    /** Tabs of marked sheets have a mark. */
    const visibleTabs = computed(() => {
      const plugin = hot.value?.getPlugin('orliHighlight')
      const marked = new Set(plugin?.getWorksheetHighlights().map(({ sheetId }) => sheetId))
      if (!plugin || marked.size === 0) return tabs.value
      const { color } = plugin.getHighlightConfig('default')
      return tabs.value.map(tab => (marked.has(tab.sheetId) ? { ...tab, highlight: color } : tab))
    })
    expose({
      hot,
      updateActiveId(sheetId: string) {
        activeId.value = sheetId
      },
      updateTabs(updated: readonly TabRecord[]) {
        tabs.value = updated
      },
    })

    // People copy as soon as they see cells. The engine adds the other plugins when the first sheet stands.
    const createGrid = (element: HTMLElement) =>
      new GridInstance(
        element,
        [CopyPastePlugin, HighlightPlugin],
        props.uiBridge,
        props.hotOptions,
      )
    const open = (sheetId: string): void => {
      const dataBridge = hot.value?.getDataBridge()
      if (!dataBridge) return
      // The sheet itself may not be read yet.
      activeId.value = sheetId
      void dataBridge.setCurrent(sheetId)
    }
    return () => (
      <div class="orli-o-sh-panel">
        <HotWrapper ref={wrapper} hotCreator={createGrid} />
        <SimpleTabBar
          visibleTabs={visibleTabs.value}
          activeId={activeId.value}
          readonly
          onUpdate-active={open}
        />
      </div>
    )
  },
})

/** What a mounted panel offers. */
export interface HotPanelInstance {
  readonly hot: GridInstance | null
  updateActiveId(sheetId: string): void
  updateTabs(tabs: readonly TabRecord[]): void
}
