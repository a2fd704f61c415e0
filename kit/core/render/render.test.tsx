/*
 * Follows names and data from the kit's record form to what the framework draws. Event names
 * become listener keys, grouped element data becomes one flat record, and a functional component
 * passes on what it was given. The wrapper tests then cover an element, bare content and a
 * component as the wrapping type. Whatever needs a running render goes through `mount`.
 */
import { describe, expect, it, vi } from 'vitest'
import { createApp, type FunctionalComponent, Transition } from 'vue'
import { mount } from '../testing/mount.ts'
import { getListener, getTransparentRawProps } from './context.ts'
import { h, transRawProps } from './element.ts'
import { listenerKey } from './listener-key.ts'
import { withWrap } from './with-wrap.ts'

// Only the part before the first colon is capitalized, the rest is camel-cased:
// "update:model-value" splits into "update" and "model-value", which give `onUpdate:modelValue`.
it.each([
  ['click', 'onClick'],
  ['click-link', 'onClickLink'],
  ['actionChange', 'onActionChange'],
  ['update:model-value', 'onUpdate:modelValue'],
  ['update:modelValue', 'onUpdate:modelValue'],
])('hears the event %s under %s', (event, key) => {
  expect(listenerKey(event)).toBe(key)
})

describe('element data', () => {
  it('becomes one flat record, the later group over the earlier', () => {
    const inner = () => {}
    const outer = () => {}
    // Two names clash here: `id` in props and attrs, where attrs wins, and click in `on` and
    // `nativeOn`, where the latter wins. The directives must not appear in the result, since `h`
    // applies them to the finished node.
    const flat = transRawProps({
      class: 'wide',
      key: 3,
      props: { id: 'prop', size: 1 },
      on: { click: inner },
      nativeOn: { click: outer },
      domProps: { title: 'dom' },
      attrs: { id: 'attr' },
      directives: [{ name: 'tooltip' }],
    })
    expect(flat).toEqual({
      class: 'wide',
      key: 3,
      size: 1,
      onClick: outer,
      title: 'dom',
      id: 'attr',
    })
  })

  it('brings its slots or children, not both', () => {
    const Pair: FunctionalComponent = (_, { slots }) => [slots.first?.(), '-', slots.second?.()]
    const scopedSlots = { first: () => 'one', second: () => 'two' }
    expect(mount(() => h(Pair, { scopedSlots })).textContent).toBe('one-two')
    expect(() => h(Pair, { scopedSlots }, 'child')).toThrow('confuse with children and slots')
  })

  it('applies directives by name', () => {
    const mounted = vi.fn()
    // The call to `h` stands inside a render function because directives can be looked up by name
    // only while a component renders.
    mount(
      () => h('b', { directives: [{ name: 'note', value: 1, modifiers: { html: true } }] }),
      app => app.directive('note', { mounted }),
    )
    expect(mounted.mock.calls[0]?.[1]).toMatchObject({ value: 1, modifiers: { html: true } })
  })
})

it('hands on all that a functional component received', () => {
  const onUpdate = vi.fn()
  const Plain: FunctionalComponent<Record<string, unknown>> = (_, context) => {
    const data = getTransparentRawProps(context)
    // The attrs are a copy, so this addition leaves those of the context as they were.
    data.attrs.title = 'added'
    expect(getListener(context, 'update:model-value')).toBe(onUpdate)
    return h('section', data)
  }
  // Otherwise the framework would itself merge class, style and listeners into the root, on top of
  // those that the data already carries.
  Plain.inheritAttrs = false
  const host = mount(() => (
    <Plain id="given" onUpdate:modelValue={onUpdate}>
      {{ default: () => 'text' }}
    </Plain>
  ))
  expect(host.innerHTML).toBe('<section id="given" title="added">text</section>')
})

describe('a wrapper', () => {
  const BoldWrap = withWrap('b')

  it('draws its content inside its element, or bare', () => {
    const draw = (props: object, ...content: string[]) =>
      mount(() => (
        <BoldWrap {...{ class: 'w', ...props }}>
          {{ default: () => content.map(text => <i>{text}</i>) }}
        </BoldWrap>
      )).innerHTML
    expect(draw({ wrap: true }, '1', '2')).toBe('<b class="w"><i>1</i><i>2</i></b>')
    // Bare content has no element to carry the class, so it is dropped.
    expect(draw({}, '1')).toBe('<i>1</i>')
    expect(draw({ multiple: true }, '1', '2')).toContain('<i>1</i><i>2</i>')
  })

  it('refuses several bare nodes unless told', () => {
    const app = createApp(() => <BoldWrap>{{ default: () => [<i />, <i />] }}</BoldWrap>)
    // In development the framework warns about an error in a render function before throwing it
    // on. This keeps the warning out of the test output.
    app.config.warnHandler = () => {}
    expect(() => app.mount(document.createElement('div'))).toThrow('expect only one child')
  })

  it('may be a transition', () => {
    const MaybeFade = withWrap(Transition)
    // A transition adds no element of its own, so only the slot's content shows.
    const host = mount(() => <MaybeFade wrap>{{ default: () => <i>1</i> }}</MaybeFade>)
    expect(host.innerHTML).toBe('<i>1</i>')
  })
})
