/*
 * Tests the plugins through the public index: which names a family registers, what the
 * use-functions return before and after an install, and how directives and list components behave
 * in a mounted app. The use-function cases silence `console.error` with a spy, since asking too
 * early is reported there, and restore it at the end.
 */
import { expect, it, vi } from 'vitest'
import { createApp, h, nextTick, shallowRef, withDirectives } from 'vue'
import { mount } from './core/testing/mount.ts'
import * as kit from './index.ts'

// The lists are compared in order, so moving a component within its plugin fails here as well. The
// tooltip family is empty because it registers a directive only.
it.each([
  [
    kit.vButtonPlugin,
    ['vButton', 'vButtonGroup', 'vButtonDropdown', 'vBreakpointButtonsGroup', 'vButtonSplit'],
  ],
  [kit.vMenuPlugin, ['vMenu', 'vMenuItem', 'vMenuSubmenu', 'vMenuGroup', 'vMenuDivider']],
  [kit.vFormPlugin, ['vForm', 'vFormItem', 'vFormMultipleItem', 'vIncrementalFormMultipleItem']],
  [kit.vConfigProviderPlugin, ['vConfigProvider']],
  [kit.vIconPlugin, ['vIcon']],
  [kit.vPortalPlugin, ['vPortal', 'vPortalTarget']],
  [kit.vRichTextPlugin, ['vRichText']],
  [kit.vTrapFocusPlugin, ['vTrapFocus']],
  [kit.vGridLayoutPlugin, ['vGrid', 'vCol', 'vRow']],
  [kit.ScrollbarPlugin, ['vScrollbar']],
  [kit.vSpinPlugin, ['vSpin', 'vSpinInner', 'vSpinIcon']],
  [kit.vTooltipPlugin, []],
] as const)('installs a family: %#', (plugin, names) => {
  // Never mounted: Vue keeps the registered components in the app's context, which can be read at
  // once.
  const app = createApp({})
  app.use(plugin)
  expect(Object.keys(app._context.components)).toEqual(names)
})

it('gives the current use-function of a manager', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  // Asked outside any app, it returns undefined and logs the message instead of throwing.
  expect(kit.useIconManager()).toBeUndefined()
  expect(error).toHaveBeenCalledExactlyOnceWith(
    '[OrliVueComponents] you are not install IconManagerPlugin yet, please install it first',
  )
  const app = createApp({}).use(kit.IconManagerPlugin, { iconType: 'svg' })
  // Injection works only within an app, and `runWithContext` supplies one without a component.
  expect(app.runWithContext(() => kit.useIconManager())?.iconType).toBe('svg')
  error.mockRestore()
})

it('opens toasts in the app that installed them last', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  // Has to come before the mount below, whose install makes the same call return a manager, even
  // outside the app.
  expect(kit.useToast()).toBeUndefined()
  expect(error.mock.calls[0]?.[0]).toContain('you are not install vToastPlugin yet')

  const host = mount(
    () => <p />,
    app => app.use(kit.AlignManagerPlugin).use(kit.vToastPlugin),
  )
  kit.useToast()!.open(host, { text: 'Saved' })
  expect(host.textContent).toContain('Saved')
  error.mockRestore()
})

it('focuses what asks for it, where that can have the focus', async () => {
  const host = mount(() => [
    withDirectives(<button type="button" />, [[kit.autoFocus]]),
    withDirectives(<div contenteditable />, [[kit.autoFocus]]),
  ])
  await vi.waitFor(() => expect(document.activeElement).toBe(host.querySelector('button')))
})

// Each row gives a label for the title, the component, the name of its list prop and the other
// props it needs.
it.each([
  ['rows', kit.vDataTable, 'currentData', { columns: [{ field: 'name', title: 'Name' }] }],
  ['nodes', kit.vTreePanel, 'data', {}],
  ['options', kit.vSingleSelect, 'options', { modelValue: 1 }],
] as const)('waits for %s that an app has not got yet', async (_, component, list, props) => {
  // Shallow, since the list is only ever replaced as a whole.
  const given = shallowRef<unknown[] | null>(null)
  const host = mount(
    () => h(component as object, { ...props, [list]: given.value }),
    app => app.use(kit.AlignManagerPlugin).use(kit.BreakpointManagerPlugin),
  )
  // Lets the component live with null first, so that the list arrives as an update.
  await nextTick()
  // One record serves all three components: its fields cover the column, the node and the option,
  // and `value` 1 matches the `modelValue` of the select.
  given.value = [{ id: 1, value: 1, name: 'Plan', title: 'Plan', label: 'Plan' }]
  // The value of an input is not part of `textContent`, so it is added by hand.
  const shown = () => host.textContent + (host.querySelector('input')?.value ?? '')
  await expect.poll(shown).toContain('Plan')
})
