/*
 * Checks in a browser which elements take the focus, how it moves through a container and how a
 * trap holds it. The tests mount their markup, and those that follow the focus read it back
 * through `focusedId`. Since the focus belongs to the whole page, the steps within such a test
 * build on each other and must keep their order.
 */
import { describe, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { shallowRef } from 'vue'
import { mount } from '../testing/mount.ts'
import {
  attemptFocus,
  focusLastDescendant,
  focusNextDescendant,
  focusPreviousDescendant,
  isFocusable,
  obtainFocusableElements,
} from './focusable.ts'
import { TrapFocus } from './trap-focus.tsx'

const focusedId = () => document.activeElement?.id || document.activeElement?.className

describe('what takes the focus', () => {
  // The flags stand for focus by script and by Tab. `tabindex` is looked at before `disabled`, so
  // the disabled button that has one passes both; a link with an empty `href` matches the selector
  // but is filtered out afterwards.
  it.each([
    ['<div tabindex="-1"></div>', true, false],
    ['<div tabindex="0"></div>', true, true],
    ['<div></div>', false, false],
    ['<button></button>', true, true],
    ['<button disabled></button>', false, false],
    ['<button disabled tabindex="0"></button>', true, true],
    ['<input type="file">', false, false],
    ['<input type="radio">', true, true],
    ['<a>x</a>', false, false],
    ['<a href="">x</a>', false, false],
    ['<a href="#x">x</a>', true, true],
  ])('%s', (markup, byScript, byTab) => {
    const host = mount(() => <div innerHTML={markup} />).firstElementChild!
    expect(isFocusable(host.firstElementChild!)).toBe(byScript)
    expect(obtainFocusableElements(host)).toHaveLength(byTab ? 1 : 0)
  })

  it('is what the browser agrees to', () => {
    const host = mount(() => [
      <button type="button" disabled tabindex="0" />,
      <button type="button" hidden />,
    ])
    // `isFocusable` accepts both buttons; the false comes from comparing `document.activeElement`
    // after the call to `focus`.
    expect([...host.children].map(attemptFocus)).toEqual([false, false])
  })
})

it('moves the focus one by one and stops at the ends', () => {
  const host = mount(() => [
    <input id="one" />,
    <p>
      <input id="two" />
    </p>,
  ])
  const goOn = () => [focusNextDescendant(host), focusedId()]
  const goBack = () => [focusPreviousDescendant(host), focusedId()]
  // Outside the list the index is -1, so a step back asks for element -2, which is undefined,
  // while a step forward asks for element 0.
  expect(goBack()[0]).toBeUndefined()
  expect([goOn(), goOn(), goOn()]).toEqual([
    [true, 'one'],
    [true, 'two'],
    [undefined, 'two'],
  ])
  expect([goBack(), goBack()]).toEqual([
    [true, 'one'],
    [undefined, 'one'],
  ])
})

it('prefers a focusable block over what is in it, from the end too', () => {
  const host = mount(() => [
    <input />,
    <section id="block" tabindex="0">
      <input />
    </section>,
    'text',
  ])
  // The text node can't take the focus and has no children, so the section is next, and it is
  // tried before its input.
  expect(focusLastDescendant(host)).toBe(true)
  expect(focusedId()).toBe('block')
})

describe('a focus trap', () => {
  it('keeps Tab going round inside it', async () => {
    const onFocus = vi.fn()
    const host = mount(() => [
      <input id="before" />,
      <TrapFocus class="box" onFocus={onFocus}>
        {{
          default: () => [<input id="first" />, <input id="last" />],
          'alert-last': () => <input id="alert" />,
        }}
      </TrapFocus>,
      <input id="after" />,
    ])
    host.querySelector<HTMLElement>('.box')!.focus()
    const visited = [focusedId()]
    const keys = ['{Tab}', '{Tab}', '{Tab}', '{Shift>}{Tab}{/Shift}', '{Shift>}{Tab}{/Shift}']
    for (const key of keys) {
      await userEvent.keyboard(key)
      visited.push(focusedId())
    }
    // Tab from "alert" meets the closing sentinel, which passes the focus to "first". Shift+Tab
    // from there meets the opening one, which goes to "last" and not "alert", as that slot lies
    // outside the body.
    expect(visited).toEqual(['first', 'last', 'alert', 'first', 'last', 'first'])
    // The sentinels move the focus without emitting, so only the first entry through the trap's
    // own element counts.
    expect(onFocus).toHaveBeenCalledOnce()
  })

  it.each([
    [{ focusLast: true }, 'last'],
    [{ focusLast: true, selfFocusable: true }, 'trap'],
  ])('is entered where %o says', (props, expected) => {
    const trap = shallowRef<{ focus(): void }>()
    mount(() => (
      <TrapFocus class="trap" ref={trap} {...props}>
        {{ default: () => [<input id="first" />, <input id="last" />] }}
      </TrapFocus>
    ))
    trap.value!.focus()
    expect(focusedId()).toBe(expected)
    document.getElementById('first')!.focus()
    // The focus is already inside, so `shouldFocus` gives false and neither prop moves it.
    trap.value!.focus()
    expect(focusedId()).toBe('first')
  })
})
