/*
 * Checks which source wins when a component asks for a configured value: its own property, the
 * app's manager or a provider around it. A small box renders the value it looked up as its whole
 * text, so each test mounts it and reads the text of the host. The last test changes reactive
 * settings after mounting and waits a tick before it reads again.
 */
import { describe, expect, it } from 'vitest'
import { defineComponent, nextTick, reactive, ref } from 'vue'
import { mount } from '../testing/mount.ts'
import { useConfigConsumer } from './config-consumer.ts'
import { type ConfigGroups, ConfigManagerPlugin } from './config-manager.ts'
import { ConfigProvider } from './config-provider.ts'

const SizedBox = defineComponent({
  mixins: [useConfigConsumer('icon')],
  props: { size: { type: String, default: 'own' } },
  render() {
    return this.getIconConfigValue('size')
  },
})

const settings = (size: unknown) => ({ value: { size } })
const install = (props: ConfigGroups) => (app: { use: (...args: never[]) => unknown }) =>
  app.use(...([ConfigManagerPlugin, { props }] as never[]))

describe('a configured value', () => {
  const all = settings('manager all')
  const toolbar = settings('manager toolbar')

  // The source counts before the key: in the fourth row the provider's "all" beats the manager's
  // entry for "toolbar".
  it.each([
    ['the component itself', {}, {}, 'own'],
    ['the manager, for everybody', { all }, {}, 'manager all'],
    ['the manager, for the key', { all, toolbar }, {}, 'manager toolbar'],
    [
      'the provider, for everybody',
      { all, toolbar },
      { all: settings('provider all') },
      'provider all',
    ],
    [
      'the provider, for the key',
      { toolbar },
      { all: settings('provider all'), toolbar: settings('provider toolbar') },
      'provider toolbar',
    ],
  ])('comes from %s', (_source, manager, provider, expected) => {
    // Copied before mounting, so that a merge writing into the settings it was given would show in
    // the last assertion.
    const before = structuredClone([manager, provider])
    const host = mount(
      () => (
        <ConfigProvider icon={provider}>
          {{ default: () => <SizedBox configConsumerIcon="toolbar" /> }}
        </ConfigProvider>
      ),
      install({ icon: manager }),
    )
    expect(host.textContent).toBe(expected)
    expect([manager, provider]).toEqual(before)
  })

  it('may be a function of the component; one that gives nothing leaves the fallback', () => {
    // The first box has the default size 'own', gets undefined and falls back to 'own'; the
    // second, with 'x', gets 'large'.
    const bySize = settings((box: { size: string }) => (box.size === 'own' ? undefined : 'large'))
    const host = mount(
      () => [<SizedBox />, <SizedBox size="x" />],
      install({ icon: { all: bySize } }),
    )
    expect(host.textContent).toBe('ownlarge')
  })

  it('never replaces a property that the component keeps for itself', () => {
    const host = mount(
      () => <SizedBox disableIconConfigOverride={{ size: true }} />,
      install({ icon: { all } }),
    )
    expect(host.textContent).toBe('own')
  })

  it('follows references and entries that change, whatever they are called', async () => {
    const shared = ref<Record<string, unknown>>({ size: 'small' })
    // Even an empty object inherits a `constructor`. Only own entries count as settings, so the
    // first text is the manager's 'small'.
    const icon: Record<string, { value: Record<string, unknown> }> = reactive({})
    const host = mount(
      () => (
        <ConfigProvider icon={icon}>
          {{ default: () => <SizedBox configConsumerIcon="constructor" /> }}
        </ConfigProvider>
      ),
      install({ icon: { all: shared } }),
    )
    expect(host.textContent).toBe('small')
    shared.value = { size: 'medium' }
    await nextTick()
    expect(host.textContent).toBe('medium')
    // The entry is new on an object already in use, and as the provider's it now covers the
    // manager's 'medium'.
    Object.assign(icon, { constructor: settings('large') })
    await nextTick()
    expect(host.textContent).toBe('large')
  })
})
