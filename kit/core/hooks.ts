import type { Directive } from 'vue'

/** The names under which components declare their hooks. Only apps ask for them, the kit writes them out. */
export const componentHooks = { beforeUnmount: 'beforeUnmount' } as const

/** The names under which directives declare theirs */
export const directiveHooks = {
  mounted: 'mounted',
  updated: 'updated',
  unmounted: 'unmounted',
} as const

/** Gives its argument back: it only checks that this is a directive, and keeps its exact type. */
export function defineDirective<D extends Directive>(directive: D): D {
  return directive
}
