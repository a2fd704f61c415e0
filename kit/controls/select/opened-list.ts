import { defineComponent, nextTick, type PropType } from 'vue'
import type { AlignmentRecord } from '#kit/core/align/use-align.ts'
import { addResizeListener } from '#kit/core/dom/observers.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { toLength } from '#kit/core/lengths.ts'
import { olderAlignmentProps, withOlderAlignment } from '#kit/core/popup/older-alignment.ts'
import { hasPopupContainer } from '#kit/core/popup/popup-container.ts'
import type { SelectDropdown } from './select-dropdown.tsx'
import { selectIcons } from './select-icons.ts'
import type { QueryKind } from './select-option.ts'

/** The list of a select as it opens and closes, and its place below the field. */
export const openedList = defineComponent({
  mixins: [selectIcons, hasPopupContainer],
  props: {
    /** False: the select opens without a list. */
    showDropdown: { type: Boolean, default: true },
    /** False keeps the list open. */
    shouldMenuClose: { type: Function as PropType<() => unknown>, default: () => true },
    /** Of the list; that of the select by default */
    dropdownWidth: [Number, String] as PropType<number | string>,
    ...olderAlignmentProps,
  },
  emits: eventNames('dropdown-shown', 'dropdown-hidden', 'close-dropdown'),
  data() {
    return {
      /** The select is open. Whether a list shows then is up to `showDropdown`. */
      show: false,
      dropdownStyle: {} as { width?: string },
      stopWatchingSize: undefined as (() => void) | undefined,
    }
  },
  computed: {
    isListShown(): boolean {
      return this.show && this.showDropdown
    },
    listAlignment(): AlignmentRecord {
      return withOlderAlignment(this.innerAlignment, this)
    },
  },
  watch: {
    visibleOptions: 'repositionMenu',
    disabled() {
      // Not by `closeDropdown`, which `shouldMenuClose` may refuse
      this.show = false
    },
    show: {
      immediate: true,
      async handler(isShown: boolean) {
        $emit(this, isShown ? 'dropdown-shown' : 'dropdown-hidden')
        void this.repositionMenu()
        await nextTick()
        const list = this.list()
        if (list) $emit(list, 'shown')
      },
    },
  },
  mounted() {
    this.updateListWidth()
    this.stopWatchingSize = addResizeListener(this.$el, this.updateListWidth)
  },
  beforeUnmount() {
    this.stopWatchingSize?.()
  },
  methods: {
    list(): InstanceType<typeof SelectDropdown> | undefined {
      return this.$refs.dropdown as InstanceType<typeof SelectDropdown> | undefined
    },
    /** For apps and the field. Each select may add to it what opening the list brings along. */
    openDropdown(kind?: QueryKind): boolean {
      return this.openList(kind)
    },
    /** False if the list was open already. */
    openList(kind?: QueryKind): boolean {
      if (this.show) return false
      if (kind) this.currentQueryAction = kind
      this.doQuery(this.currentQueryAction)
      this.closeAdvancedPanel()
      this.show = true
      return true
    },
    closeDropdown(): void {
      if (!this.show || this.shouldMenuClose() === false) return
      this.show = false
      $emit(this, 'close-dropdown')
    },
    openAdvancedPanel(): void {
      this.showAdvanced = true
      this.closeDropdown()
    },
    /** What belongs to the select without being a component below it */
    elementsInside(): Element[] {
      const { popupContent } = this.$refs
      return popupContent instanceof Element ? [popupContent] : []
    },
    clickOutside(): void {
      this.closeDropdown()
      if (this.advanced) this.closeAdvancedPanel()
    },
    async repositionMenu(): Promise<void> {
      await nextTick()
      const popup = this.$refs.portal as { doAlign?(): void } | undefined
      if (this.show && this.list()) popup?.doAlign?.()
    },
    updateListWidth(): void {
      this.dropdownStyle = { width: toLength(this.dropdownWidth ?? this.$el.offsetWidth) }
    },
    onScrollbarVisible(): void {
      void this.repositionMenu()
    },
  },
})
