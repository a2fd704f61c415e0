import type { Directive } from 'vue'

/** The names under which components and directives declare their hooks. */
export const componentHooks = { beforeUnmount: 'beforeUnmount' } as const

export const directiveHooks = {
  mounted: 'mounted',
  updated: 'updated',
  unmounted: 'unmounted',
} as const

export function defineDirective<D extends Directive>(directive: D): D {
  return directive
}
