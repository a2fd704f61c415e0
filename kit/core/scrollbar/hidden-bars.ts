import { defineComponent, type PropType } from 'vue'
import { getAppProperties } from '../app-properties.ts'

/** ms after the last scrolling until bars vanish on narrow screens */
const hideDelay = 500

/** Hides the bars of a scrolling area on narrow screens, but for while it scrolls. */
export const hiddenBars = defineComponent({
  props: {
    /** At this breakpoint and below, bars only show while the area scrolls. */
    barHiddenUnderBreakpoint: {
      type: [String, Boolean] as PropType<string | false>,
      default: 'xxs',
    },
  },
  data: () => ({
    barHidden: false,
    hideTimer: undefined as ReturnType<typeof setTimeout> | undefined,
  }),
  beforeUnmount() {
    clearTimeout(this.hideTimer)
  },
  methods: {
    showBar(): void {
      this.barHidden = false
    },
    hideBarWhenUnderBreakpoint(): void {
      clearTimeout(this.hideTimer)
      this.hideTimer = setTimeout(() => {
        const breakpoint = this.barHiddenUnderBreakpoint
        const { $breakpointManager } = getAppProperties(this)
        if (breakpoint && $breakpointManager?.lessAndEqThan(breakpoint)) this.barHidden = true
      }, hideDelay)
    },
  },
})
