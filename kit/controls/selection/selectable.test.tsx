/*
 * Checks how the modifier keys of a click become a strategy, and how the `selectable` mixin then
 * changes a selection and its anchor. The host `List` renders nothing and supplies the methods
 * that the mixin calls by name. Steps within a test build on each other, since each click starts
 * from the selection and anchor left by the one before.
 */
import { expect, it } from 'vitest'
import { defineComponent, ref } from 'vue'
import { isMac } from '#common/browser.ts'
import { mount } from '#kit/core/testing/mount.ts'
import { eventToSelectStrategy, type SelectStrategy } from './select-strategy.ts'
import { selectable } from './selectable.ts'

/**
 * The key for adding to a selection is Meta on a Mac and Ctrl elsewhere, so the event has to
 * follow the platform.
 */
const click = ({ ctrl = false, shift = false } = {}) =>
  new MouseEvent('click', { [isMac ? 'metaKey' : 'ctrlKey']: ctrl, shiftKey: shift })

it.each([
  [undefined, 'select'],
  [click(), 'select'],
  [click({ ctrl: true }), 'toggle'],
  [click({ shift: true }), 'range'],
  [click({ ctrl: true, shift: true }), 'range-keep'],
] as const)('finds the strategy of a click, case %#', (event, strategy) => {
  expect(eventToSelectStrategy(event)).toBe(strategy)
})

it('takes a modifier key for held where the caller says so', () => {
  expect(eventToSelectStrategy(click(), { isCtrlMode: true })).toBe('toggle')
})

const items = ['a', 'b', 'c', 'd', 'e', 'f', 'g']

const List = defineComponent({
  mixins: [
    selectable<'chosen', string, string>({ selectRange: 'chooseRange', itemsKey: 'chosen' }),
  ],
  props: { single: Boolean, disabledItem: String },
  methods: {
    isMultipleSelected(): boolean {
      return !this.single
    },
    // Values differ from items, so capitals in a result show that the set holds values.
    getItemValue: (item: string) => item.toUpperCase(),
    isItemDisabled(item: string): boolean {
      return item === this.disabledItem
    },
    chooseRange(start: number, end: number, options: { keepSelection: boolean }): boolean {
      return this.selectItemsRange(start, end, items, options)
    },
    /** The selection as one text, after a click on the item at `index`. */
    clickAt(index: number, selectStrategy?: SelectStrategy): string {
      // The event has no modifiers: without a `selectStrategy` it counts as "select".
      this.onClickItem(click(), index, items[index]!, { selectStrategy })
      return [...this.chosen].sort().join('')
    },
  },
  render: () => null,
})

function list(props: { single?: boolean; disabledItem?: string } = {}) {
  const found = ref<InstanceType<typeof List>>()
  mount(() => <List ref={found} {...props} />)
  return found.value!
}

it('selects ranges from an anchor that stays, in either direction and within the list', () => {
  const shown = list()
  // There is no anchor yet, so the range falls back to selecting F alone and makes 5 the anchor.
  expect(shown.clickAt(5, 'range')).toBe('F')
  expect(shown.clickAt(2, 'range')).toBe('CDEF')
  expect([shown.lastSelectIndex, shown.lastSelectRangeIndex]).toEqual([5, 2])
  // Adds from the end of the last range, 2, down to 0. The next "range" starts at the anchor 5
  // again and drops the rest.
  expect(shown.clickAt(0, 'range-keep')).toBe('ABCDEF')
  expect(shown.clickAt(6, 'range')).toBe('FG')
  // The end 99 is clamped to the last index, 6.
  shown.chooseRange(3, 99, { keepSelection: false })
  expect([...shown.chosen]).toEqual(['D', 'E', 'F', 'G'])
})

it('replaces the selection by any click where only one item may be selected', () => {
  const shown = list({ single: true })
  expect(shown.clickAt(1)).toBe('B')
  expect(shown.clickAt(3, 'toggle')).toBe('D')
  expect(shown.clickAt(5, 'range')).toBe('F')
})

it('leaves disabled items alone, but begins the next range where one was toggled', () => {
  const shown = list({ disabledItem: 'c' })
  shown.clickAt(0)
  // A refused click returns before it clears anything, so A and the anchor 0 remain.
  expect(shown.clickAt(2)).toBe('A')
  expect(shown.lastSelectIndex).toBe(0)
  // C stays unselected but becomes the anchor, so the range to 4 covers C, D and E and skips C.
  expect(shown.clickAt(2, 'toggle')).toBe('A')
  expect(shown.clickAt(4, 'range')).toBe('DE')
})

it('keeps what was selected by force until it is cleared by force', () => {
  const shown = list({ disabledItem: 'a' })
  shown.selectItem('a', 0, { forceSelect: true })
  // A plain click clears the selection down to the forced values, then adds B.
  expect(shown.clickAt(1)).toBe('AB')
  shown.clearSelection({ force: true })
  expect(shown.clickAt(1)).toBe('B')
})
