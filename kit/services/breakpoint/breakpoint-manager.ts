import { shallowRef } from 'vue'
import { remind } from '#kit/core/console.ts'
import { makeManager, makeSymbol, notInstalled } from '#kit/core/manager.ts'
import { makePlugin } from '#kit/core/plugin.ts'
import {
  BREAKPOINTS,
  type Breakpoint,
  type BreakpointValues,
  breakpointNames,
  ORDERED,
} from './breakpoints.ts'
import { registerMatchMedia } from './match-media.ts'

type Order = (typeof ORDERED)[keyof typeof ORDERED]

export interface BreakpointManagerOptions {
  /** The widest breakpoint that counts as mobile. False: no width is followed at all. */
  mobileBreakpoint?: Breakpoint | false
  /** False: the page counts as `xxxl` whatever its width. */
  active?: boolean
  /** Media queries by name, in place of the usual ones or besides them. */
  threshold?: Readonly<Record<string, string>>
}

/** Knows which width range the viewport is in. Components that ask render again when it changes. */
export class BreakpointManager {
  readonly mobileBreakpoint: Breakpoint | false
  readonly active: boolean
  readonly threshold: Readonly<Record<string, string>>
  readonly breakpointsOrder: readonly Breakpoint[] = breakpointNames
  readonly breakpointPriority: ReadonlyMap<string, number> = new Map(
    breakpointNames.map((name, priority) => [name, priority]),
  )
  /** The query that matched last; empty until one has. */
  readonly #matched = shallowRef('')
  readonly #mobile = shallowRef(false)

  constructor(options: BreakpointManagerOptions = {}) {
    this.mobileBreakpoint = options.mobileBreakpoint ?? 'xs'
    this.active = options.active ?? true
    this.threshold = { ...BREAKPOINTS, ...options.threshold }
    if (typeof window !== 'undefined' && this.mobileBreakpoint !== false) this.registerMql()
  }

  get current(): string {
    return this.active ? this.#matched.value : 'xxxl'
  }

  get mobile(): boolean {
    return this.#mobile.value
  }

  /**
   * Follows every query for the life of the page. The constructor calls it, unless `mobileBreakpoint` is
   * false. Leaving a range changes nothing by itself.
   */
  registerMql(): void {
    for (const [name, query] of Object.entries(this.threshold)) {
      registerMatchMedia(query, state => {
        if (state === 'unmatch') return
        this.#matched.value = name
        if (this.mobileBreakpoint) this.#mobile.value = this.lessAndEqThan(this.mobileBreakpoint)
      })
    }
  }

  greaterAndEqThan(name: string): boolean {
    return this.#compare(name, (current, other) => current >= other)
  }

  lessAndEqThan(name: string): boolean {
    return this.#compare(name, (current, other) => current <= other)
  }

  /**
   * The value that suits the viewport: by default that of the smallest named breakpoint at or above
   * the current one, else that of the largest.
   */
  getSuitableValue<T>(
    values: BreakpointValues<T>,
    options: { ordered?: Order; defaultBreakpointBy?: Order } = {},
  ): T | undefined {
    const { ordered = ORDERED.SMALL_FIRST, defaultBreakpointBy = ORDERED.LARGE_FIRST } = options
    const ascending = this.breakpointsOrder.filter(name => Object.hasOwn(values, name))
    const names = ordered === ORDERED.LARGE_FIRST ? [...ascending].reverse() : ascending
    const fallback = ascending.at(defaultBreakpointBy === ORDERED.LARGE_FIRST ? -1 : 0)
    const suitable = names.find(name => this.lessAndEqThan(name)) ?? fallback
    return suitable && values[suitable]
  }

  /** False before any query has matched, and for names that have no place in the order. */
  #compare(name: string, holds: (current: number, other: number) => boolean): boolean {
    if (this.#matched.value === '') return false
    const current = this.breakpointPriority.get(this.current)
    const other = this.breakpointPriority.get(name)
    return current !== undefined && other !== undefined && holds(current, other)
  }
}

/**
 * The manager among an app's properties. Where the app has none, nothing follows the width: a reminder
 * on the console says so, and names the component that asked.
 */
export function findBreakpointManager(
  properties: { readonly $breakpointManager?: BreakpointManager } | undefined,
  component?: unknown,
): BreakpointManager | undefined {
  const manager = properties?.$breakpointManager
  if (!manager) {
    remind(
      'please import and use BreakpointManagerPlugin when you are in tree-shaking mode or breakpoint will not active.',
      component,
    )
  }
  return manager
}

export const breakpointSymbol = makeSymbol<BreakpointManager>('breakpointManager')

export let useBreakpointManager = notInstalled<BreakpointManager>('BreakpointManagerPlugin')

export const BreakpointManagerPlugin = makePlugin({}, (app, options?: BreakpointManagerOptions) => {
  const manager = new BreakpointManager(options)
  useBreakpointManager = makeManager(app, '$breakpointManager', manager, breakpointSymbol)
})

declare module 'vue' {
  interface ComponentCustomProperties {
    $breakpointManager?: BreakpointManager
  }
}
