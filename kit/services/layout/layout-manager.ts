import type { App } from 'vue'
import { own } from '#common/own.ts'
import { getGlobalProperties } from '#kit/core/app-properties.ts'
import { deepMerge } from '#kit/core/deep-merge.ts'
import { makeManager, makeSymbol, notInstalled } from '#kit/core/manager.ts'
import { makePlugin } from '#kit/core/plugin.ts'
import {
  type BreakpointManager,
  findBreakpointManager,
} from '#kit/services/breakpoint/breakpoint-manager.ts'
import { DEFAULT_GRAPH } from './layout-graphs.ts'
import { type LayoutNode, layoutPaths } from './layout-path.ts'
import { type LayoutGraph, type LayoutRule, mergeGraphs } from './layout-rules.ts'
import { type LayoutTypes, VALID_LAYOUT_TYPE } from './layout-types.ts'

/** How a node is laid out. Nodes in the same place share one record and only read it. */
export interface LayoutData {
  readonly styles: Readonly<Record<string, string>>
  readonly props: { readonly 'pass-through'?: boolean }
  /** The highest priority among the rules that applied; -1 when none did. */
  readonly priority: number
  readonly paths: readonly string[]
}

export interface LayoutManagerOptions {
  types?: LayoutTypes
  graph?: LayoutGraph
  /** False: the given graph stands alone, not over the kit's own. */
  keepOriginalGraph?: boolean
  /** A click on a layout node prints its paths. */
  debug?: boolean
}

/** Answers how a node is laid out by where it stands among the other nodes and by the viewport. */
export class LayoutManager {
  readonly app: App
  readonly types: LayoutTypes
  readonly debug: boolean
  graph: LayoutGraph
  readonly cached = new Map<string, LayoutData>()

  constructor(app: App, options: LayoutManagerOptions = {}) {
    const { types = {}, graph = {}, keepOriginalGraph = true, debug = false } = options
    this.app = app
    this.types = deepMerge<LayoutTypes>(VALID_LAYOUT_TYPE, types)
    this.graph = keepOriginalGraph ? mergeGraphs(DEFAULT_GRAPH, graph) : graph
    this.debug = debug
  }

  /** A group is a valid type ("panel"), and so is one of its members ("panel.content"). */
  isTypeValid(type: string): boolean {
    const [group = '', member, ...rest] = type.split('.')
    const members = own(this.types, group)
    if (!members || rest.length > 0) return false
    return member === undefined || own(members, member) !== undefined
  }

  /** Takes all rules away. */
  cleanAllPath(): void {
    this.addGraph({})
  }

  /** Replaces the whole graph. */
  addGraph(graph: LayoutGraph): void {
    this.graph = graph
    this.cached.clear()
  }

  /** Replaces the rules of one type. */
  addPath(type: string, rules: readonly LayoutRule[]): void {
    this.addGraph({ ...this.graph, [type]: rules })
  }

  getLayoutData(node: LayoutNode): LayoutData {
    const breakpoints = findBreakpointManager(getGlobalProperties(this.app))
    const paths = layoutPaths(node)
    const key = paths.join(',') + (breakpoints?.current ?? '')
    const known = this.cached.get(key)
    if (known) return known
    const data = this.#applyRules(node.type, paths, breakpoints)
    this.cached.set(key, data)
    return data
  }

  /**
   * A rule is passed over once one of a higher priority has applied. Else later styles replace earlier
   * ones, so that rules for longer paths win over those for shorter ones.
   */
  #applyRules(type: string, paths: readonly string[], breakpoints?: BreakpointManager): LayoutData {
    const rules = [...(own(this.graph, 'commons') ?? []), ...(own(this.graph, type) ?? [])]
    const styles: Record<string, string> = {}
    const props: LayoutData['props'] = {}
    let reached = -1
    for (const path of paths) {
      for (const rule of rules) {
        const priority = rule.priority || 1
        if (priority < reached || path.search(rule.filter) < 0) continue
        if (!holdsAtBreakpoint(rule, breakpoints)) continue
        Object.assign(styles, rule.styles)
        Object.assign(props, rule.props)
        reached = priority
      }
    }
    return { styles, props, priority: reached, paths }
  }
}

function holdsAtBreakpoint({ breakpoint = {} }: LayoutRule, manager?: BreakpointManager): boolean {
  const { greaterAndEqThan, lessAndEqThan } = breakpoint
  if (greaterAndEqThan && !manager?.greaterAndEqThan(greaterAndEqThan)) return false
  return !lessAndEqThan || Boolean(manager?.lessAndEqThan(lessAndEqThan))
}

export const layoutSymbol = makeSymbol<LayoutManager>('layoutManager')

export let useLayoutManager = notInstalled<LayoutManager>('LayoutManagerPlugin')

export const LayoutManagerPlugin = makePlugin({}, (app, options?: LayoutManagerOptions) => {
  const manager = new LayoutManager(app, options)
  useLayoutManager = makeManager(app, '$layoutManager', manager, layoutSymbol)
})

declare module 'vue' {
  interface ComponentCustomProperties {
    $layoutManager?: LayoutManager
  }
}
