/*
 * Checks on bare apps, without rendering anything, that plugins register components under prefixed
 * names and that each app keeps its own manager.
 */
import { expect, it, vi } from 'vitest'
import { createApp, defineComponent } from 'vue'
import { makeManager, makeSymbol } from './manager.ts'
import { makePlugin } from './plugin.ts'
import { withWrap } from './render/with-wrap.ts'

const ToolButton = defineComponent({ name: 'ToolButton', render: () => null })
/**
 * Shares its name with the component above on purpose, to clash with it.
 */
const OtherToolButton = defineComponent({ name: 'ToolButton', render: () => null })

it('registers components under their own names, the first of a name for good', () => {
  const app = createApp({})
  const installMore = vi.fn()
  app.use(makePlugin({ components: ToolButton }))
  app.use(makePlugin({ components: [OtherToolButton, undefined, withWrap('b')] }, installMore), {
    size: 1,
  })
  // The second plugin neither replaces the first component nor stumbles over the undefined in its
  // list.
  expect(app.component('vToolButton')).toBe(ToolButton)
  expect(app.component('vWithWrap')).toBeDefined()
  expect(installMore).toHaveBeenCalledExactlyOnceWith(app, { size: 1 })
})

it('gives a manager to every component of its app, and to no other app', () => {
  const key = makeSymbol<{ name: string }>('service')
  const apps = ['one', 'two'].map(name => {
    const app = createApp({})
    return { app, useService: makeManager(app, '$service', { name }, key) }
  })
  const [one, two] = apps.map(({ app }) => app)
  // This hook was made along with app "two", yet gives "one" inside the first app: it reads the
  // app that it runs in.
  const { useService } = apps[1]!
  expect(one!.runWithContext(useService)).toEqual({ name: 'one' })
  expect(two!.runWithContext(useService)).toEqual({ name: 'two' })
  expect(two!.config.globalProperties).toMatchObject({ $service: { name: 'two' } })
})
