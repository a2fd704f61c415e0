// Loads before all else, in the page and in the worker for office files: web views of some years ago lack
// these few functions.

const listMethods = {
  toReversed<Item>(this: ArrayLike<Item>): Item[] {
    return Array.from(this).reverse()
  },
  toSorted<Item>(this: ArrayLike<Item>, compare?: (a: Item, b: Item) => number): Item[] {
    return Array.from(this).sort(compare)
  },
  toSpliced<Item>(this: ArrayLike<Item>, ...change: Parameters<Item[]['splice']>): Item[] {
    const copy = Array.from(this)
    // `splice` returns what it removed, so the copy is given instead. The arguments are spread to
    // keep a count that is left out: `toSpliced(2)` cuts all from index 2 on, while an undefined
    // count would cut nothing.
    copy.splice(...change)
    return copy
  },
  with<Item>(this: ArrayLike<Item>, at: number, item: Item): Item[] {
    const copy = Array.from(this)
    copy[at < 0 ? at + copy.length : at] = item
    return copy
  },
  findLastIndex<Item>(
    this: ArrayLike<Item>,
    test: (item: Item, index: number, list: ArrayLike<Item>) => unknown,
  ): number {
    let index = this.length - 1
    while (index >= 0 && !test(this[index]!, index, this)) index--
    // -1 when no item passes, and at once for an empty list.
    return index
  },
  findLast<Item>(
    this: ArrayLike<Item>,
    test: (item: Item, index: number, list: ArrayLike<Item>) => unknown,
  ): Item | undefined {
    // At -1 there is no item, which gives the undefined that is wanted when nothing passes.
    return this[listMethods.findLastIndex.call(this, test as never)]
  },
}

/**
 * The constructor throws for what it can't parse, such as "/a" without a base.
 */
function canParse(url: string | URL, base?: string | URL): boolean {
  try {
    return Boolean(new URL(url, base))
  } catch {
    return false
  }
}

/** What the platform has itself stays. */
export function addMissing(target: object, members: object): void {
  for (const name of Reflect.ownKeys(members)) {
    if (name in target) continue
    const value = Reflect.get(members, name)
    // Defined, not assigned, so that the members aren't enumerable: a `for...in` over a list would
    // otherwise run through them too.
    Object.defineProperty(target, name, { value, configurable: true, writable: true })
  }
}

addMissing(Array.prototype, listMethods)
addMissing(URL, { canParse })
