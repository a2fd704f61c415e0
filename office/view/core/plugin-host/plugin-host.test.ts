/*
 * Checks how a view takes on plugins: order of dependencies, clashes of names and events,
 * precedence of options, unbinding of listeners, and a region that views share. The tests wrap
 * small plugin classes in `PluginSpec` and open a view with them, so errors thrown while attaching
 * come out of `openView`. The names `desk`, `ink` and `line_paper` are made known to the compiler
 * by the module declaration, while their classes come from `pluginClass`.
 */
import { expect, it, vi } from 'vitest'
import { Subscription } from '#office/model/lists/handler-list.ts'
import { HiddenRegionPlugin } from '../../plugins/hidden-region.ts'
import { openView } from '../../testing/test-view.ts'
import { EditorView } from '../view/editor-view.ts'
import type { ViewOptions } from '../view/view-options.ts'
import { EditorPlugin } from './editor-plugin.ts'
import { mergePluginConfigs } from './plugin-configs.ts'
import { type PluginClass, PluginSpec } from './plugin-spec.ts'

function pluginClass(name: string, members: Partial<PluginClass> = {}): PluginClass {
  const Plugin = class extends EditorPlugin {}
  // `members` is spread last and so could replace even `pluginName`. The properties are defined on
  // the fresh subclass itself, which leaves `EditorPlugin` and the other test classes as they are.
  for (const [key, value] of Object.entries({ pluginName: name, ...members })) {
    Object.defineProperty(Plugin, key, { value })
  }
  return Plugin
}

interface DeskOptions {
  readonly a?: number
  readonly b?: number
  readonly c?: number
}

const ink = pluginClass('ink')
declare module './view-plugins.ts' {
  interface ViewPlugins {
    readonly desk: EditorPlugin<DeskOptions>
    readonly ink: EditorPlugin
    readonly line_paper: EditorPlugin<DeskOptions>
  }
}

/**
 * Reachable under two keys, its name and its group, and attachable only once `ink` is there.
 */
const paper = pluginClass('line_paper', { pluginDependency: ['ink'], pluginGroupName: 'desk' })

it('attaches plugins in an order that suits their dependencies', () => {
  const open = (...classes: PluginClass[]) =>
    openView({ plugins: classes.map(plugin => new PluginSpec(plugin)) })
  const view = open(ink, paper)
  expect(view.getPlugin('desk')).toBe(view.getPlugin('line_paper'))
  // `paper` comes first here, when `ink` isn't in the view's plugin table yet; the list isn't
  // sorted to suit it.
  expect(() => open(paper, ink)).toThrow('Plugin dependency of line_paper is missing. ink')
  expect(() => open(ink, ink)).toThrow('Plugin `ink` or plugin group `` has already been attached.')
})

it('refuses an event that exists before it builds any plugin', () => {
  const built = vi.fn()
  class Pen extends EditorPlugin {
    static override readonly pluginName = 'pen'
    static override get pluginSubscriptions() {
      return { flush: new Subscription() }
    }
    override init = built
  }
  expect(() => openView({ plugins: [new PluginSpec(Pen)] })).toThrow(
    'Plugin subscription `flush` of plugin `pen` conflicts.',
  )
  // Event names are entered for all plugins before the first is attached, and `init` runs last, so
  // the clash over `flush` leaves `init` uncalled.
  expect(built).not.toHaveBeenCalled()
})

it('takes options from the name, then the group, then the descriptor', () => {
  const view = openView({
    plugins: [new PluginSpec(ink), new PluginSpec(paper, { a: 1, b: 1, c: 1 })],
    pluginConfigs: { desk: { b: 2, c: 2 }, line_paper: { c: 3 } },
  })
  // `a` is in the descriptor only and stays 1; `b` is replaced by the group's 2; `c` becomes 2 by
  // the group, then 3 by the name.
  expect(view.getPlugin('desk')?.options).toEqual({ a: 1, b: 2, c: 3 })
  expect(view.getPlugin('desk')?.pluginClassPrefix).toBe('orli-o-pm-plugin-desk-')
})

it('merges configurations one level deep', () => {
  expect(
    mergePluginConfigs({ desk: { a: 1, b: 2 } }, null, { desk: { b: 3 }, line_paper: { c: 4 } }),
  ).toEqual({ desk: { a: 1, b: 3 }, line_paper: { c: 4 } })
  // Without a single record the result is undefined, not an empty object.
  expect(mergePluginConfigs(undefined, null)).toBeUndefined()
  const config: ViewOptions = { mode: 'viewer', pluginConfigs: { desk: { a: 1 } } }
  expect(EditorView.mergeConfigs(config, { pluginConfigs: { desk: { b: 2 } } })).toEqual({
    mode: 'viewer',
    pluginConfigs: { desk: { a: 1, b: 2 } },
  })
})

it('stops listening when it is detached, except where it was told not to', () => {
  const view = openView({ plugins: [new PluginSpec(ink)] })
  const plugin = view.getPlugin('ink')!
  const [usual, once, lasting] = [vi.fn(), vi.fn(), vi.fn()]
  plugin.bindEvent(view, 'localeChange', usual)
  plugin.bindEvent(view, 'localeChange', once, null, { once: true })
  plugin.bindEvent(view, 'localeChange', lasting, null, { monitor: false })
  view.setLocale('da_DK')
  // The first locale change has used up the `once` listener, so nothing is left to unbind.
  expect(plugin.unbindEvent(view, 'localeChange', once)).toBe(false)
  plugin.detach()
  view.setLocale('nl_NL')
  // The first change reaches all three. After `detach` the second reaches only the one bound with
  // `monitor: false`, which makes 2 calls.
  expect([usual, once, lasting].map(({ mock }) => mock.calls.length)).toEqual([1, 1, 2])
})

it('keeps one hidden region for all views', () => {
  const [first, second] = [0, 1].map(() =>
    openView({ plugins: [new PluginSpec(HiddenRegionPlugin)] }).getPlugin('hidden_region'),
  )
  const ruler = first!.add('ruler', document.createElement('i'))
  const make = vi.fn()
  // The name is taken through the other view, so the existing element comes back and the factory
  // isn't called.
  expect(second!.add('ruler', make)).toBe(ruler)
  expect(make).not.toHaveBeenCalled()
  const regions = [...document.querySelectorAll('.orli-o-pm-plugin-hidden-region-iframe')]
  // One `true` proves two things: there is a single region in the document, and it holds the
  // element.
  expect(regions.map(region => region.contains(ruler))).toEqual([true])
  first!.clear()
  expect(second!.get('ruler')).toBe(ruler)
  expect(second!.remove('ruler')).toBe(ruler)
  expect(first!.has('ruler')).toBe(false)
})
