import { emptyObject } from '../values/empty.ts'

/** An item belongs to at most one list, whose length, ends and cursor it keeps right. */
export class LinkedListItem<T> {
  list: LinkedList<T> | null
  value: T
  next: LinkedListItem<T> | null

  constructor(list: LinkedList<T> | null, value: T, next: LinkedListItem<T> | null = null) {
    this.list = list
    this.value = value
    this.next = next
  }

  findPrev(): LinkedListItem<T> | null {
    let item = this.list?.head ?? null
    if (item === this) return null
    while (item && item.next !== this) item = item.next
    if (!item) throw new Error('List item is not attached to list.')
    return item
  }

  attach(list: LinkedList<T>): void {
    if (this.list) this.unlink()
    this.list = list
  }

  detach(): void {
    this.list = null
    this.next = null
  }

  /** Sets the pointers alone, as `_unlink` does. */
  static _link<T>(
    prev: LinkedListItem<T> | null,
    item: LinkedListItem<T>,
    next: LinkedListItem<T> | null,
  ): LinkedListItem<T> {
    if (prev) prev.next = item
    item.next = next
    return item
  }

  static _unlink<T>(
    prev: LinkedListItem<T> | null,
    item: LinkedListItem<T>,
    next: LinkedListItem<T> | null,
  ): LinkedListItem<T> {
    if (prev) prev.next = next
    return item
  }

  /** Inserts the item between two neighbours, one of which may be null. */
  static link<T>(
    prev: LinkedListItem<T> | null,
    item: LinkedListItem<T>,
    next: LinkedListItem<T> | null,
  ): LinkedListItem<T> {
    const list = (prev ?? next)?.list
    if (!list) throw new Error('List item is not attached to list.')
    item.attach(list)
    list.length++
    if (list.head === next) list.head = item
    else if (list.tail === prev) list.tail = item
    return classOf(item)._link(prev, item, next)
  }

  static unlink<T>(
    prev: LinkedListItem<T> | null,
    item: LinkedListItem<T>,
    next: LinkedListItem<T> | null,
  ): LinkedListItem<T> {
    const { list } = item
    item.detach()
    if (!list) return item
    if (list.length === 1) {
      list.clear()
      return item
    }
    list.length--
    if (list.head === item) list.head = next
    else if (list.tail === item) list.tail = prev
    if (list.current === item) list.current = null
    return classOf(item)._unlink(prev, item, next)
  }

  linkNext(item: LinkedListItem<T>): LinkedListItem<T> {
    if (item === this) return item
    // Taken out first: it may be the very neighbour that the new place is counted from.
    if (item.list) item.unlink()
    return LinkedListItem.link(this, item, this.next)
  }

  linkPrev(item: LinkedListItem<T>): LinkedListItem<T> {
    if (item === this) return item
    if (item.list) item.unlink()
    return LinkedListItem.link(this.findPrev(), item, this)
  }

  unlink(): LinkedListItem<T> {
    return LinkedListItem.unlink(this.findPrev(), this, this.next)
  }

  unlinkNext(): LinkedListItem<T> | null {
    return this.next?.unlink() ?? null
  }

  unlinkPrev(): LinkedListItem<T> | null {
    return this.findPrev()?.unlink() ?? null
  }
}

export interface ForEachOptions {
  /** start at the head instead of the cursor */
  readonly from_start?: boolean
  /** leave the cursor where it is */
  readonly keep_current?: boolean
  /** the first result that is neither null nor absent ends the walk and is given */
  readonly early_return?: boolean
}

/** A list with a cursor, next to which items are inserted and removed. */
export class LinkedList<T> {
  length = 0
  head: LinkedListItem<T> | null = null
  tail: LinkedListItem<T> | null = null
  current: LinkedListItem<T> | null = null

  constructor(values: Iterable<T> = []) {
    for (const value of values) this.append(value)
  }

  get headValue(): T | null {
    return this.getItemValue(this.head)
  }

  get tailValue(): T | null {
    return this.getItemValue(this.tail)
  }

  get currentValue(): T | null {
    return this.getItemValue(this.current)
  }

  createItem(value: T): LinkedListItem<T> {
    return new LinkedListItem(null, value)
  }

  getItemValue(item: LinkedListItem<T> | null): T | null {
    return item ? item.value : null
  }

  /**
   * Moves the cursor along and calls back at each item, which may be unlinked then. Starts at the
   * cursor and ends without one, unless the options say otherwise.
   */
  forEach<R>(
    callback: (item: LinkedListItem<T>, list: this) => R,
    receiver?: unknown,
    options: ForEachOptions = emptyObject,
  ): R | undefined {
    let item = options.from_start ? this.head : this.current
    while (item) {
      const { next } = item
      if (!options.keep_current) this.current = item
      const result = callback.call(receiver, item, this)
      if (options.early_return && result != null) return result
      item = next
    }
    if (!options.keep_current) this.current = null
    return undefined
  }

  /** Puts the first item into an empty list. */
  init(value: T): LinkedListItem<T> {
    return this._init(this.createItem(value))
  }

  _init(item: LinkedListItem<T>): LinkedListItem<T> {
    item.attach(this)
    this.length = 1
    this.head = item
    this.tail = item
    this.current = item
    return item
  }

  prepend(value: T): LinkedListItem<T> {
    return this._prepend(this.createItem(value))
  }

  _prepend(item: LinkedListItem<T>): LinkedListItem<T> {
    return this.head ? this.head.linkPrev(item) : this._init(item)
  }

  append(value: T): LinkedListItem<T> {
    return this._append(this.createItem(value))
  }

  _append(item: LinkedListItem<T>): LinkedListItem<T> {
    return this.tail ? this.tail.linkNext(item) : this._init(item)
  }

  insertAfter(value: T): LinkedListItem<T> | null {
    return this._insertAfter(this.createItem(value))
  }

  _insertAfter(item: LinkedListItem<T>): LinkedListItem<T> | null {
    return this.current?.linkNext(item) ?? null
  }

  insertBefore(value: T): LinkedListItem<T> | null {
    return this._insertBefore(this.createItem(value))
  }

  _insertBefore(item: LinkedListItem<T>): LinkedListItem<T> | null {
    return this.current?.linkPrev(item) ?? null
  }

  /** Forgets the items without touching them. */
  clear(): void {
    this.length = 0
    this.head = null
    this.tail = null
    this.current = null
  }

  /** Removes the first item, unlike the method of arrays. */
  unshift(): LinkedListItem<T> | null {
    return this.head?.unlink() ?? null
  }

  pop(): LinkedListItem<T> | null {
    return this.tail?.unlink() ?? null
  }

  removeAfter(): LinkedListItem<T> | null {
    return this.current?.unlinkNext() ?? null
  }

  removeBefore(): LinkedListItem<T> | null {
    return this.current?.unlinkPrev() ?? null
  }

  reset(toTail = false): LinkedListItem<T> | null {
    this.current = toTail ? this.tail : this.head
    return this.current
  }

  next(): LinkedListItem<T> | null {
    this.current = this.current?.next ?? null
    return this.current
  }

  /** The same values in a list of their own. */
  clone(): this {
    const values: T[] = []
    for (let item = this.head; item; item = item.next) values.push(item.value)
    const List = this.constructor as new (values: Iterable<T>) => this
    return new List(values)
  }
}

function classOf(item: object): typeof LinkedListItem {
  return item.constructor as typeof LinkedListItem
}
