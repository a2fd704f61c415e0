/*
 * Checks the filtering of an order and the reporting of actions on their own, without drawing a
 * toolbar.
 */
import { expect, it, vi } from 'vitest'
import { createEventBus } from '../../viewer/event-bus.ts'
import { runAction, visibleOrder } from './toolbar-actions.ts'

const order = ['share', 'print', { icon: 'icn-more', items: ['search', 'openExternal'] }, 'sign']

// In the second row the group loses "search" but stays for its openers. In the third,
// "openExternal" counts as visible, yet without openers the group ends up empty and goes.
it.each([
  [['share', 'search'], true, ['share', { icon: 'icn-more', items: ['search', 'openExternal'] }]],
  [['sign'], true, [{ icon: 'icn-more', items: ['openExternal'] }, 'sign']],
  [['openExternal', 'print'], false, ['print']],
])(
  'shows of an order what is visible: %o, other applications: %s',
  (visible, hasOpeners, shown) => {
    expect(visibleOrder(order, action => visible.includes(action), hasOpeners)).toEqual(shown)
  },
)

it('reports own actions by their events and all others by name', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const bus = createEventBus()
  const events: unknown[] = []
  bus.on('*', (name, payload) => events.push([name, payload]))
  // Every plain object inherits "constructor", so this one shows that the lookup takes own keys
  // only.
  for (const action of ['openTab', 'sign', 'constructor', 'openExternal']) runAction(bus, action)
  expect(events).toEqual([
    ['openTab', undefined],
    ['customAction', 'sign'],
    ['customAction', 'constructor'],
  ])
  expect(warn).toHaveBeenCalledWith('Unknown action: openExternal')
  warn.mockRestore()
})
