/*
 * Takes six array methods and `URL.canParse` away, loads the module that fills such gaps, and
 * checks what it puts there. Whatever comes out, the platform's own functions are put back at the
 * end.
 */
import { expect, it } from 'vitest'

it('gives an old web view what it lacks, and leaves the rest alone', async () => {
  const names = [
    'toReversed',
    'toSorted',
    'toSpliced',
    'with',
    'findLast',
    'findLastIndex',
  ] as const
  const own = names.map(name => [name, Array.prototype[name]] as const)
  const { canParse } = URL
  for (const name of names) Reflect.deleteProperty(Array.prototype, name)
  Reflect.deleteProperty(URL, 'canParse')
  const { map } = Array.prototype
  try {
    // The module adds what is missing while it loads, so it may only be imported once the methods
    // are gone.
    await import('./compatibility.ts')
    const list = [3, 1, 2]
    expect([list.toReversed(), list.toSorted(), list.toSorted((a, b) => b - a), list]).toEqual([
      [2, 1, 3],
      [1, 2, 3],
      [3, 2, 1],
      [3, 1, 2],
    ])
    // Without a count, all from index 2 on goes. Index -1 is the last one, so 5 replaces the 2.
    expect([list.toSpliced(1, 1, 7, 8), list.toSpliced(2), list.with(-1, 5), list]).toEqual([
      [3, 7, 8, 2],
      [3, 1],
      [3, 1, 5],
      [3, 1, 2],
    ])
    expect([list.findLast(item => item > 1), list.findLastIndex(item => item > 5)]).toEqual([2, -1])
    expect([URL.canParse('/a', 'https://b.c'), URL.canParse('/a')]).toEqual([true, false])
    expect(Object.keys(list)).toEqual(['0', '1', '2'])
    expect(Array.prototype.map).toBe(map)
  } finally {
    for (const [name, value] of own) Object.assign(Array.prototype, { [name]: value })
    Object.assign(URL, { canParse })
  }
})
