/*
 * Mounts small component trees and checks what a field built on the mixin tells the components
 * around it. Form items write the events they receive as lines of text into the shared `heard`;
 * `heardFor` mounts a tree, takes it away again and returns those lines, so one list shows both
 * registering and unregistering. The table and Enter tests use counters and lists of their own.
 */
import { afterEach, describe, expect, it } from 'vitest'
import { type Component, defineComponent, h, render, type VNode } from 'vue'
import { $on } from '../events/registry.ts'
import { provide } from '../provide.ts'
import { formComponentMixin } from './form-component-mixin.ts'

const Field = defineComponent({
  name: 'Field',
  mixins: [formComponentMixin],
  render: () => <input />,
})

/**
 * Its name equals the default `boundaryComponentName`, so a field's search for a form item ends
 * here.
 */
const Portal: Component = { name: 'Portal', render: slotOf }
const heard: string[] = []

const FormItem = defineComponent({
  name: 'FormItem',
  props: { registerKey: String },
  // A parent is created before its children are mounted, so the listeners are in place when a
  // field registers from its `mounted` hook.
  created() {
    for (const event of ['register', 'unregister']) {
      $on(this, `form.${event}`, (field, key) => {
        heard.push(`${this.registerKey ?? 'keyless'} ${event} ${field.$.type.name} ${key ?? '-'}`)
      })
    }
  },
  render: slotOf,
})

function slotOf(this: { $slots: { default?: () => VNode[] } }) {
  return this.$slots.default?.()
}

const around = (parent: Component, props: object | null, ...children: VNode[]) =>
  h(parent, props, { default: () => children })

function show(tree: VNode): HTMLElement {
  const root = document.createElement('div')
  render(tree, root)
  return root
}

/** What the form items hear while the tree is mounted and taken away again. */
function heardFor(tree: VNode): string[] {
  heard.length = 0
  render(null, show(tree))
  // A copy, because `heard` is one array that the next call empties in place.
  return [...heard]
}

afterEach(() => {
  heard.length = 0
})

describe('a field finds its form item', () => {
  it('the nearest one, without a key', () => {
    const tree = around(FormItem, { registerKey: 'far' }, around(FormItem, null, h(Field)))
    expect(heardFor(tree)).toEqual(['keyless register Field -', 'keyless unregister Field -'])
  })

  it('the one with its key, past nearer ones', () => {
    const nearer = around(FormItem, { registerKey: 'a' }, h(Field, { subscribeField: 'b' }))
    const tree = around(FormItem, { registerKey: 'b' }, nearer)
    expect(heardFor(tree)).toEqual(['b register Field b', 'b unregister Field b'])
  })

  it('none behind a portal, and none when it is switched off', () => {
    expect(heardFor(around(FormItem, null, around(Portal, null, h(Field))))).toEqual([])
    expect(heardFor(around(FormItem, null, h(Field, { activeFormItem: false })))).toEqual([])
  })
})

describe('a field in a group', () => {
  // The group provides itself to the fields inside it and is a field too. No other group is around
  // it, so it registers whatever `keptOut` is.
  const group = (keptOut: unknown) =>
    defineComponent({
      name: 'Group',
      mixins: [provide('form-controls-group'), formComponentMixin],
      methods: { deactiveChildrenFormItems: () => keptOut },
      render: slotOf,
    })
  const Special = defineComponent({ name: 'Special', extends: Field })

  // Children are mounted before their parent, so Group comes last. `Special` extends `Field`:
  // keeping out `Field` covers both, keeping out `Special` leaves `Field` in.
  it.each([
    ['true keeps all fields out', true, ['Group']],
    ['a function is asked again', () => true, ['Group']],
    ['false lets them in', false, ['Field', 'Special', 'Group']],
    ['a component keeps itself and what extends it out', Field, ['Group']],
    ['another component lets them in', Special, ['Field', 'Group']],
  ])('%s', (_, keptOut, registered) => {
    const tree = around(FormItem, null, around(group(keptOut), null, h(Field), h(Special)))
    // The spaces matter: "keyless unregister Field -" does not contain " register ", so
    // unregistering drops out.
    const names = heardFor(tree).filter(line => line.includes(' register '))
    expect(names.map(line => line.split(' ')[2])).toEqual(registered)
  })
})

it('changes its ways inside a data table, unless it belongs to a certain form item', () => {
  const Table = defineComponent({
    mixins: [provide('data-table')],
    methods: {
      register: (_field: unknown, callBack: () => void) => callBack(),
    },
    render: slotOf,
  })
  let changed = 0
  const Cell = defineComponent({
    extends: Field,
    methods: { inDataTableBehavior: () => changed++ },
  })
  // The second cell names its form item and so skips the table's `register`: one change, not two.
  show(around(Table, null, h(Cell), h(Cell, { subscribeField: 'a' })))
  expect(changed).toBe(1)
})

it('moves on with Enter where its hint says so', () => {
  const emitted: string[] = []
  const Typed = defineComponent({
    extends: Field,
    render() {
      return <input onKeydown={this.handleEnterKeyHint} />
    },
  })
  for (const enterKey of ['next', 'previous', 'done'] as const) {
    const listeners = {
      onFocusNextField: () => emitted.push(`${enterKey}: next`),
      onFocusPrevField: () => emitted.push(`${enterKey}: previous`),
    }
    const input = show(h(Typed, { enterKey, ...listeners })).firstElementChild
    // The letter must do nothing, and "done" moves nowhere, so six key presses give two events.
    for (const key of ['a', 'Enter']) input?.dispatchEvent(new KeyboardEvent('keydown', { key }))
  }
  expect(emitted).toEqual(['next: next', 'previous: previous'])
})
