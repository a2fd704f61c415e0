/*
 * Answers for the components that mix it in whether a part of the pager gives way: the owner's
 * settings are laid over the defaults, and a part's breakpoint is then put to the breakpoint
 * manager found for the component.
 */
import { defineComponent } from 'vue'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { findBreakpointManager } from '#kit/services/breakpoint/breakpoint-manager.ts'
import {
  defaultBreakpoints,
  type PaginationBreakpoints,
  paginationProps,
} from './pagination-props.ts'

/** Which parts of the pager give way on narrow screens. */
export const narrowPagination = defineComponent({
  props: paginationProps,
  computed: {
    breakpoints(): PaginationBreakpoints {
      if (this.mobileBreakpoint === false) return {}
      // An object changes just the parts it names: { less: false } still hides the page sizes at
      // "sm".
      return this.mobileBreakpoint === true
        ? defaultBreakpoints
        : { ...defaultBreakpoints, ...this.mobileBreakpoint }
    },
    isNarrow(): boolean {
      return this.isAtOrBelow('less')
    },
    lessMode(): boolean {
      return this.mode === 'less' || this.isNarrow
    },
  },
  methods: {
    isAtOrBelow(part: keyof PaginationBreakpoints): boolean {
      const breakpoint = this.breakpoints[part]
      if (!breakpoint) return false
      const manager = findBreakpointManager(getAppProperties(this), this)
      // Without a manager the screen counts as wide, so nothing is hidden.
      return manager?.lessAndEqThan(breakpoint) ?? false
    },
  },
})
