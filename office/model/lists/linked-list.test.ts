/*
 * Runs the same tests on the singly and the doubly linked list, since both must behave alike from
 * outside. They change a list through its cursor or its items, then compare the values, length,
 * ends and cursor. Two tests at the end cover what differs: walking backwards, and the error for
 * an item without a list.
 */
import { describe, expect, it } from 'vitest'
import { DoublyLinkedList } from './doubly-linked-list.ts'
import { LinkedList } from './linked-list.ts'

const values = <T>(list: LinkedList<T>) => {
  const found: T[] = []
  // Reads from the head and leaves the cursor alone, so that looking at a list doesn't change what
  // is checked next.
  list.forEach(item => void found.push(item.value), null, { from_start: true, keep_current: true })
  return found
}

describe.each([
  ['linked', LinkedList],
  ['doubly linked', DoublyLinkedList],
])('a %s list', (_, List) => {
  it('inserts and removes beside the cursor while it is walked', () => {
    const list = new List([1, 2, 3, 4])
    list.forEach(
      item => {
        if (item.value === 2) list.insertBefore(1.5)
        // Unlinking clears the item's `next` and the cursor, but the walk noted the following item
        // before the callback, so it still gets to 4.
        if (item.value === 3) item.unlink()
      },
      null,
      { from_start: true },
    )
    expect(values(list)).toEqual([1, 1.5, 2, 4])
    expect([list.length, list.current, list.headValue, list.tailValue]).toEqual([4, null, 1, 4])
  })

  it('walks from the cursor on, and stops at an answer if asked to', () => {
    const list = new List([1, 2, 3])
    // The first value appended to an empty list sets the cursor, and later ones leave it there.
    expect(list.currentValue).toBe(1)
    expect(list.next()?.value).toBe(2)
    const read = (item: { value: number }) => item.value
    expect(list.forEach(read, null, { early_return: true })).toBe(2)
    // This walk runs to the end and leaves no cursor, so the next one has nowhere to start.
    list.forEach(read)
    expect(list.forEach(read, null, { early_return: true })).toBeUndefined()
  })

  it('moves items within itself and out of other lists', () => {
    const list = new List(['a', 'b', 'c'])
    // `b` is taken out and put back in the same place; the order changes only with the next line,
    // which moves `a` behind `c`.
    list.head!.linkNext(list.head!.next!)
    list.tail!.linkNext(list.head!)
    expect(values(list)).toEqual(['b', 'c', 'a'])
    const other = new List(['d'])
    // The item leaves its old list first, which empties that list and clears its ends.
    list.head!.linkPrev(other.head!)
    expect([values(list), values(other)]).toEqual([['d', 'b', 'c', 'a'], []])
    expect([list.length, other.length, other.tail]).toEqual([4, 0, null])
  })

  it('gives items back at both ends until it is empty', () => {
    const list = new List([1, 2, 3])
    const copy = list.clone()
    expect([list.unshift()?.value, list.pop()?.value, list.pop()?.value, list.pop()]).toEqual([
      1,
      3,
      2,
      null,
    ])
    expect(copy).toBeInstanceOf(List)
    expect(values(copy)).toEqual([1, 2, 3])
  })
})

it('walks a doubly linked list backwards after changes', () => {
  const list = new DoublyLinkedList([1, 2, 3])
  // Taking out 2 must point 3 back at 1, or the walk from 4 would go astray after 3.
  list.head!.next!.unlink()
  list.append(4)
  list.reset(true)
  expect([list.prev()?.value, list.prev()?.value, list.prev()]).toEqual([3, 1, null])
})

it('refuses to find the neighbour of an item that is in no list', () => {
  expect(() => new LinkedList().createItem(1).findPrev()).toThrow(
    'List item is not attached to list.',
  )
})
