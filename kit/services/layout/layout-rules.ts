import type { Breakpoint } from '#kit/services/breakpoint/breakpoints.ts'

export interface LayoutRule {
  /** Tested against each path text of a node. */
  readonly filter: RegExp
  readonly styles?: Readonly<Record<string, string>>
  /** "pass-through": the element leaves its paddings and margins to what is inside (`layout.css`). */
  readonly props?: { readonly 'pass-through'?: boolean }
  /** Every comparison must hold. */
  readonly breakpoint?: { readonly [name in 'greaterAndEqThan' | 'lessAndEqThan']?: Breakpoint }
  /** 1 unless given. Rules below the highest that has applied to a node no longer count. */
  readonly priority?: number
}

/** Rules by layout type; those of `commons` come before the type's own. */
export type LayoutGraph = Readonly<Record<string, readonly LayoutRule[]>>

/**
 * Lays one graph over another. Rules merge by their position in the list of a type, so that a graph
 * can change a single style of a single rule.
 */
export function mergeGraphs(base: LayoutGraph, changes: LayoutGraph): LayoutGraph {
  const merged: Record<string, readonly LayoutRule[]> = { ...base }
  for (const [type, rules] of Object.entries(changes)) {
    const old = Object.hasOwn(merged, type) ? (merged[type] ?? []) : []
    const mergedRules = Array.from({ length: Math.max(old.length, rules.length) }, (_, i) =>
      mergeRules(old[i], rules[i]),
    )
    merged[type] = mergedRules.filter(rule => rule !== undefined)
  }
  return merged
}

function mergeRules(base?: LayoutRule, change?: LayoutRule): LayoutRule | undefined {
  if (!base || !change) return base ?? change
  return {
    ...base,
    ...present(change),
    styles: { ...base.styles, ...present(change.styles) },
    props: { ...base.props, ...present(change.props) },
    breakpoint: { ...base.breakpoint, ...present(change.breakpoint) },
  }
}

/** An absent value leaves the one below it. */
function present<T extends object>(record?: T): T | undefined {
  if (!record) return undefined
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value !== undefined)) as T
}
