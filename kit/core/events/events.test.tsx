/*
 * Mounts small trees of components and checks the ways an event travels: to one instance through
 * the registry, up to an ancestor with `dispatch`, and down with `broadcast`. The components
 * render nothing but their slot, so the nesting in each test is the whole path of the event. What
 * the handlers have heard, and in which order, is the result.
 */
import { describe, expect, it, vi } from 'vitest'
import { defineComponent, shallowRef, Teleport, type VNodeChild } from 'vue'
import { mount } from '../testing/mount.ts'
import { getChildren } from './children.ts'
import type { ComponentInstance } from './component-instance.ts'
import { emitter } from './emitter.ts'
import { $emit, $off, $on } from './registry.ts'

const FormItem = defineComponent({
  name: 'FormItem',
  mixins: [emitter],
  props: { registerKey: { type: String, default: '' } },
  emits: ['join'],
  render() {
    return this.$slots.default?.()
  },
})
/**
 * Renders its slot just as `FormItem` does; only the name differs, which is what `dispatch`
 * compares with its boundary.
 */
const Portal = defineComponent({ name: 'Portal', render: FormItem.render })

/** Shows the page and gives the component that stands where `slot` puts it. */
function mountAround(slot: (sender: VNodeChild) => VNodeChild) {
  const sender = shallowRef<InstanceType<typeof FormItem>>()
  mount(() => slot(<FormItem ref={sender} registerKey="sender" />))
  return sender.value!
}

describe('the event registry', () => {
  it('reaches subscribers first, then the template, with separate arguments', () => {
    const heard: unknown[] = []
    const item = shallowRef<ComponentInstance>()
    mount(() => (
      <FormItem ref={item} onJoin={(...args: unknown[]) => heard.push(['template', ...args])} />
    ))
    $on(item.value!, 'join', (...args) => heard.push(['registry', ...args]))
    // The `[2]` has to arrive as an array: `$emit` hands on its arguments as they are, while
    // `dispatch` would take a list apart.
    $emit(item.value!, 'join', 1, [2])
    expect(heard).toEqual([
      ['registry', 1, [2]],
      ['template', 1, [2]],
    ])
  })

  it('ends exactly the subscription that is meant', () => {
    const item = mountAround(sender => sender)
    const handler = vi.fn()
    const emitted = () => {
      handler.mockClear()
      $emit(item, 'join')
      return handler.mock.calls.length
    }
    const end = $on(item, 'join', handler)
    $on(item, 'join', handler)
    $on(item, 'join', handler)
    expect(emitted()).toBe(3)
    // The second call finds its subscription gone and leaves the other two alone, although they
    // have the same handler: 3 becomes 2.
    end()
    end()
    expect(emitted()).toBe(2)
    // Ends the earlier of the two that are left. The unknown handler on the next line matches
    // neither, so 1 remains.
    $off(item, 'join', handler)
    $off(item, 'join', () => {})
    expect(emitted()).toBe(1)
    $off(item, 'join')
    expect(emitted()).toBe(0)
  })
})

describe('dispatch', () => {
  it('passes over ancestors that fail the filter', () => {
    const near = vi.fn()
    const far = vi.fn()
    const sender = mountAround(field => (
      <FormItem registerKey="a" onJoin={far}>
        {{
          default: () => (
            <FormItem registerKey="b" onJoin={near}>
              {{ default: () => field }}
            </FormItem>
          ),
        }}
      </FormItem>
    ))
    // The nearest `FormItem` has the key "b" and is passed over, so the event goes on to "a",
    // where the list becomes two arguments.
    sender.dispatch('FormItem', 'join', [1, 2], { key: 'registerKey', value: 'a' })
    expect(near).not.toHaveBeenCalled()
    expect(far).toHaveBeenCalledExactlyOnceWith(1, 2)

    // Without a filter the nearest one receives it, and a value that is no list arrives as the
    // only argument.
    sender.dispatch('FormItem', 'join', sender)
    expect(near.mock.calls[0]?.[0]).toBe(sender)
  })

  it('ends at the boundary', () => {
    const join = vi.fn()
    const sender = mountAround(field => (
      <FormItem onJoin={join}>
        {{ default: () => <Portal>{{ default: () => field }}</Portal> }}
      </FormItem>
    ))
    // `Portal` stands between the sender and the listening `FormItem`, so the search ends there.
    // No ancestor is called "Window", so the next dispatch gets through.
    sender.dispatch('FormItem', 'join', [], null, 'Portal')
    expect(join).not.toHaveBeenCalled()
    sender.dispatch('FormItem', 'join', [], null, 'Window')
    expect(join).toHaveBeenCalledOnce()
  })
})

describe('what is rendered below a component', () => {
  it('is listed nearest first, wherever it is drawn, and hears broadcasts at every depth', () => {
    const heard: string[] = []
    const item = (key: string, children?: () => VNodeChild) => (
      <FormItem registerKey={key} onJoin={() => heard.push(key)}>
        {{ default: () => children?.() }}
      </FormItem>
    )
    const top = shallowRef<InstanceType<typeof FormItem>>()
    mount(() => (
      <FormItem ref={top}>
        {{
          default: () => [
            <p>{item('first', () => item('inner'))}</p>,
            <Teleport to="body">{item('elsewhere')}</Teleport>,
          ],
        }}
      </FormItem>
    ))
    // The walk goes level by level: "inner" is rendered by "first" and so comes after "elsewhere",
    // although it stands before it in the markup. The top component itself isn't listed.
    const keys = getChildren(top.value!).map(child => Reflect.get(child, 'registerKey'))
    expect(keys).toEqual(['first', 'elsewhere', 'inner'])
    top.value!.broadcast('FormItem', 'join')
    expect(heard).toEqual(['first', 'elsewhere', 'inner'])
  })
})
