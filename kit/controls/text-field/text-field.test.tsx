/*
 * Mounts the field in a browser page, drives it by keys, clicks and hand-made events, and compares
 * what its owner was told with what the page shows. `show` mounts a new app into the shared `host`
 * and stores it in `app`, which the hook after each test unmounts. The owner in `show` passes each
 * emitted value back, so a test sees the whole way round: typed text, emitted value, new prop,
 * redrawn element.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { type App, createApp, nextTick, ref } from 'vue'
import { IconManagerPlugin } from '#kit/core/icon/icon-manager.ts'
import { resizePage } from '#kit/core/testing/resize-page.ts'
import { BreakpointManagerPlugin } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { Input } from './text-field.tsx'

let host: HTMLElement
let app: App

beforeEach(() => {
  host = document.body.appendChild(document.createElement('div'))
})

afterEach(() => {
  app.unmount()
  host.remove()
})

/** A field whose owner passes every value back, with the record of what it emitted. */
async function show(props: Record<string, unknown>, modelValue: string | number = '') {
  const value = ref(modelValue)
  const field = ref<InstanceType<typeof Input>>()
  const emitted: unknown[] = []
  const listeners = {
    'onUpdate:modelValue': (next: string) => {
      emitted.push(next)
      value.value = next
    },
  }
  app = createApp({
    // `modelValue` stands last, so nothing in `props` can replace the value that the listener
    // writes.
    render: () => <Input ref={field} {...props} {...listeners} modelValue={value.value} />,
  })
  app.use(BreakpointManagerPlugin).use(IconManagerPlugin, { iconType: 'svg' })
  app.mount(host)
  await nextTick()
  return { field: field.value!, value, emitted }
}

const input = () => host.querySelector<HTMLInputElement>('input')!

it('keeps only the number that is typed', async () => {
  const { value } = await show({ numberOnly: true })
  // Each key is filtered by itself: "0" gives 0, "0a" gives 0 again, "01" loses its zero and gives
  // 1, "12" gives 12, and "12b" stays 12.
  await userEvent.type(input(), '0a12b')
  expect([value.value, input().value]).toEqual([12, '12'])
})

it('waits for the end of a composed character, even when it renders in between', async () => {
  const { emitted, field } = await show({ placeholder: 'name' })
  input().dispatchEvent(new CompositionEvent('compositionstart'))
  input().value = 'に'
  input().dispatchEvent(new InputEvent('input'))
  // The focus class changes, which forces a drawing in the middle of the composition. The owner
  // still holds the old text then, and writing that into the element would wipe out the character.
  field.isFocused = true
  await nextTick()
  expect([emitted, input().value]).toEqual([[], 'に'])
  input().dispatchEvent(new CompositionEvent('compositionend'))
  // No wait is needed: the end of the composition reads the element and emits within the same
  // event.
  expect(emitted).toEqual(['に'])
})

it('shows a password when asked, and lets it be typed again', async () => {
  const keys: string[] = []
  const { field } = await show(
    { type: 'password', onKeydown: (event: KeyboardEvent) => keys.push(event.key) },
    'wrong',
  )
  expect(input().type).toBe('password')
  await userEvent.click(host.querySelector('.input-eye')!)
  expect(input().type).toBe('text')
  field.setFocus()
  // With all of "wrong" selected, the "x" replaces it instead of being added to it.
  field.selectText()
  await userEvent.keyboard('x{Enter}')
  expect([input().value, keys]).toEqual(['x', ['x', 'Enter']])
})

it('can be cleared and shown by keyboard', async () => {
  const { value } = await show({ type: 'password', clearable: true }, 'secret')
  input().focus()
  // The clear icon is drawn before the eye, so the second Tab reaches the eye and the space
  // presses it.
  await userEvent.keyboard('{Tab}{Tab} ')
  expect([document.activeElement!.ariaPressed, input().type]).toEqual(['true', 'text'])
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}{Enter}')
  // The focus comes back a tick after the clearing, so it has to be waited for.
  await vi.waitFor(() => expect(document.activeElement).toBe(input()))
  expect(value.value).toBe('')
})

it('clears its text and keeps the focus, but not while it is disabled', async () => {
  const { value } = await show({ clearable: true }, 'text')
  await userEvent.click(host.querySelector('.clear-icon')!)
  await vi.waitFor(() => expect(document.activeElement).toBe(input()))
  expect([value.value, host.querySelector('.clear-icon')]).toEqual(['', null])
  // The next `show` uses the same host and overwrites `app`, so the first app has to leave before.
  app.unmount()
  const disabled = await show({ clearable: true, disabled: true }, 'text')
  // The icon is drawn for a disabled field too, as long as it has text; the press on it must
  // change nothing.
  host.querySelector<HTMLElement>('.clear-icon')!.click()
  expect(disabled.emitted).toEqual([])
})

it('shows the strength of the newest password, whichever check ends last', async () => {
  // Keeps the resolver of each check under its password, so that the test decides which one ends
  // first.
  const ends = new Map<unknown, (text: string) => void>()
  const check = (password: unknown) =>
    new Promise(resolve =>
      ends.set(password, strengthText => resolve({ strength: 'weak', strengthText })),
    )
  const props = {
    type: 'password',
    /** Another function at every drawing, as one that stands in a template */
    get strengthChecker() {
      return (password: unknown) => check(password)
    },
  }
  const { field } = await show(props, 'old')
  // One letter: a slow machine would have the field judge what there is after the first of several.
  await userEvent.type(input(), 'n')
  await vi.waitFor(() => expect([...ends.keys()]).toEqual(['old', 'oldn']))
  // The newer check is answered first and the older one after it, whose late answer must not
  // replace "of new".
  ends.get('oldn')!('of new')
  ends.get('old')!('of old')
  await vi.waitFor(() => expect(field.strengthText).toBe('of new'))
})

it('grows a text area with its text up to the limit, and scrolls on from there', async () => {
  const { value } = await show({ type: 'textarea', autosize: { maxRows: 5 } }, 'one')
  const area = host.querySelector('textarea')!
  expect([area.rows, area.style.maxHeight]).toEqual([2, '100px'])
  const before = area.offsetHeight
  // Twelve lines are more than the five rows allowed, so the height stops at the 100 px of
  // `maxHeight`.
  value.value = 'line\n'.repeat(12)
  await vi.waitFor(() => expect(area.offsetHeight).toBe(100))
  expect(before).toBeLessThan(100)
  area.scrollTop = 40
  const view = host.querySelector('.textarea-fake-scrollbar .v-scrollbar-view')!
  await vi.waitFor(() => expect(view.scrollTop).toBe(40))
})

it('takes the password rules under it away only after the press that leaves it', async () => {
  await resizePage(390, 600)
  await show({ type: 'password', passwordRules: [{ text: 'At least 8 characters' }] })
  const next = document.createElement('button')
  const pressed = vi.fn()
  next.textContent = 'Next'
  next.addEventListener('click', pressed)
  // Below the field, the button moves up when the rules go. If they went at the blur, which comes
  // before the click, the press would miss it. Outside the host, its text also stays out of
  // `host.textContent`.
  host.after(next)
  await userEvent.click(input())
  expect(host.textContent).toContain('At least 8 characters')
  await userEvent.click(next)
  expect(pressed).toHaveBeenCalledOnce()
  await vi.waitFor(() => expect(host.textContent).toBe(''))
  await userEvent.click(input())
  await userEvent.keyboard('{Tab}{Tab}')
  expect(host.textContent).toBe('')
  // The hook removes the host alone, and this button stands beside it.
  next.remove()
})

it('judges no password of a field that is gone', async () => {
  const judged: unknown[] = []
  const strengthChecker = (password: unknown) => {
    judged.push(password)
    return { strength: 'weak', strengthText: 'Weak' }
  }
  await show({ type: 'password', strengthChecker }, 'old')
  // Typed by the browser, it could take longer than the field waits before it judges.
  input().value = 'new'
  input().dispatchEvent(new InputEvent('input'))
  // Lets the new value come back from the owner before the field goes, so that there is a check to
  // be dropped.
  await nextTick()
  app.unmount()
  await new Promise(resolve => setTimeout(resolve, 300))
  expect(judged).toEqual(['old'])
})
