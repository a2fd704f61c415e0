/*
 * Mounts elements with the `clickoutside` directive and dispatches presses on them, beside them
 * and on things teleported to the body. A press bubbles up to one listener on the root element,
 * which asks the watched elements whether its target is outside; such an element then gets a
 * "clickoutside" event that calls the bound function. The cases vary what counts as inside, when
 * the press was made and whether it may bubble.
 */
import { afterAll, afterEach, describe, expect, it, vi } from 'vitest'
import { defineComponent, nextTick, ref, Teleport, withDirectives } from 'vue'
import { mount } from '../testing/mount.ts'
import { clickoutside, doHandler } from './clickoutside.ts'

/**
 * Without `bubbles` the press would not reach the listener on the root element.
 */
const press = (target: Element, type = 'mousedown') =>
  target.dispatchEvent(new MouseEvent(type, { bubbles: true }))

const outside = document.body.appendChild(document.createElement('p'))
afterEach(() => outside.replaceChildren())
afterAll(() => outside.remove())

describe('a press outside', () => {
  it('is reported, by mouse and by touch; one inside is not', () => {
    const close = vi.fn()
    const host = mount(() =>
      withDirectives(
        <b>
          <i />
        </b>,
        [[clickoutside, close]],
      ),
    )
    press(host.querySelector('b')!)
    press(host.querySelector('i')!)
    expect(close).not.toHaveBeenCalled()
    press(outside)
    press(outside, 'touchstart')
    expect(close).toHaveBeenCalledTimes(2)
    expect(close.mock.calls[0]![0]).toMatchObject({ type: 'clickoutside', bubbles: false })
  })

  it('that began before the element was there does not count', () => {
    const close = vi.fn()
    // An event gets its time stamp when it is made, not when it is dispatched. Waiting until the
    // clock has moved on makes this one older than the directive's `attachTimestamp`.
    const early = new MouseEvent('mousedown', { bubbles: true })
    const later = performance.now() + 1
    while (performance.now() < later);
    mount(() => withDirectives(<b />, [[clickoutside, close]]))
    outside.dispatchEvent(early)
    expect(close).not.toHaveBeenCalled()
  })

  it('may be on named elements, and on components drawn elsewhere', () => {
    const close = vi.fn()
    const SubMenu = defineComponent({ render: () => <menu /> })
    const DropButton = defineComponent({
      render() {
        // The argument may be a function that lists further insides; null among them is skipped.
        // With `children`, components rendered below the owner count too, here `SubMenu`.
        const box = withDirectives(<b />, [
          [clickoutside, close, () => [null, outside], { children: true }],
        ])
        return [
          box,
          <Teleport to="body">
            <SubMenu />
          </Teleport>,
        ]
      },
    })
    mount(() => <DropButton />)
    press(document.querySelector('body > menu')!)
    press(outside)
    expect(close).not.toHaveBeenCalled()
    press(document.body)
    expect(close).toHaveBeenCalledOnce()
  })

  it('is not one on what a component below draws elsewhere', () => {
    const close = vi.fn()
    const Inner = defineComponent({
      render: () => [
        <i />,
        <Teleport to="body">
          <menu />
        </Teleport>,
      ],
    })
    // `Inner` draws a fragment, so its menu is found by following its rendered nodes through the
    // Teleport.
    const Outer = defineComponent({
      render: () =>
        withDirectives(<div>{<Inner />}</div>, [
          [clickoutside, close, undefined, { children: true }],
        ]),
    })
    mount(() => <Outer />)
    press(document.querySelector('body > menu')!)
    expect(close).not.toHaveBeenCalled()
  })

  it('is looked for only while the directive is on', async () => {
    const close = vi.fn()
    const isOpen = ref(false)
    mount(() => withDirectives(<b />, [[clickoutside, isOpen.value && close]]))
    // The first round has nothing attached, the second attaches on update and the third detaches,
    // so one press of three is reported.
    for (const open of [false, true, false]) {
      isOpen.value = open
      await nextTick()
      press(outside)
      expect(close).toHaveBeenCalledTimes(open || isOpen.value ? 1 : close.mock.calls.length)
    }
    expect(close).toHaveBeenCalledOnce()
  })

  it('can be handed over by a component that keeps its presses to itself', () => {
    const close = vi.fn()
    mount(() => withDirectives(<b />, [[clickoutside, close]]))
    outside.addEventListener(
      'mousedown',
      event => {
        // The press now ends below the root element, so only the direct call lets the directive
        // see it.
        event.stopPropagation()
        doHandler(event)
      },
      { once: true },
    )
    press(outside)
    expect(close).toHaveBeenCalledOnce()
  })
})
