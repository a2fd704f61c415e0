/*
 * Adds back pointers to the linked list, so that the item before is found at once and the cursor
 * can walk backwards too. The inherited methods still do the work: they reach these classes
 * through `createItem`, `findPrev` and the static `_link` and `_unlink`, which keep `prev` in step
 * with `next`.
 */
import { LinkedList, LinkedListItem } from './linked-list.ts'

/** Each item's `prev` is the item whose `next` it is, so neighbours are found without a walk. */
export class DoublyLinkedListItem<T> extends LinkedListItem<T> {
  declare next: DoublyLinkedListItem<T> | null
  prev: DoublyLinkedListItem<T> | null = null

  /**
   * Gives null for an item in no list, where the base class throws.
   */
  override findPrev(): DoublyLinkedListItem<T> | null {
    return this.prev
  }

  override detach(): void {
    super.detach()
    this.prev = null
  }

  static override _link<T>(
    prev: DoublyLinkedListItem<T> | null,
    item: DoublyLinkedListItem<T>,
    next: DoublyLinkedListItem<T> | null,
  ): LinkedListItem<T> {
    if (next) next.prev = item
    item.prev = prev
    return LinkedListItem._link(prev, item, next)
  }

  /**
   * The neighbours come as arguments because `detach` has already cleared the item's own pointers.
   */
  static override _unlink<T>(
    prev: DoublyLinkedListItem<T> | null,
    item: DoublyLinkedListItem<T>,
    next: DoublyLinkedListItem<T> | null,
  ): LinkedListItem<T> {
    if (next) next.prev = prev
    return LinkedListItem._unlink(prev, item, next)
  }
}

export class DoublyLinkedList<T> extends LinkedList<T> {
  /**
   * Only types are narrowed here: real fields could be initialised after the base constructor had
   * appended its values, and lose them.
   */
  declare head: DoublyLinkedListItem<T> | null
  declare tail: DoublyLinkedListItem<T> | null
  declare current: DoublyLinkedListItem<T> | null

  override createItem(value: T): DoublyLinkedListItem<T> {
    return new DoublyLinkedListItem(null, value)
  }

  prev(): DoublyLinkedListItem<T> | null {
    this.current = this.current?.prev ?? null
    return this.current
  }
}
