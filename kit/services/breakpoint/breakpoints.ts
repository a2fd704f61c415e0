/** The nine width ranges of the page's viewport, from the smallest to the largest. */
export const breakpointNames = ['xxxs', 'xxs', 'xs', 'sm', 'md', 'lg', 'xl', 'xxl', 'xxxl'] as const

export type Breakpoint = (typeof breakpointNames)[number]

/** Media query of each breakpoint. The ranges don't overlap, so at most one holds. */
export const BREAKPOINTS: Readonly<Record<Breakpoint, string>> = {
  xxxl: '(min-width: 1920px)',
  xxl: '(max-width: 1919px) and (min-width: 1680px)',
  xl: '(max-width: 1679px) and (min-width: 1440px)',
  lg: '(max-width: 1439px) and (min-width: 1280px)',
  md: '(max-width: 1279px) and (min-width: 1024px)',
  sm: '(max-width: 1023px) and (min-width: 768px)',
  xs: '(max-width: 767px) and (min-width: 576px)',
  xxs: '(max-width: 575px) and (min-width: 400px)',
  xxxs: '(max-width: 399px)',
}

/** Orders of breakpoints that a search for a suitable value can take. */
export const ORDERED = {
  SMALL_FIRST: Symbol('SmallFirst'),
  LARGE_FIRST: Symbol('LargeFirst'),
} as const

/** A value given once per breakpoint, at least for those where it changes. */
export type BreakpointValues<T> = { readonly [name in Breakpoint]?: T }
