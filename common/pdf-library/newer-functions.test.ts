/*
 * Runs each function twice, first as the platform has it and then as the replacement, and expects
 * equal results. Between the two runs the platform's own functions are deleted and the module is
 * imported, which fills the gaps. The test therefore needs a platform that has all of them. They
 * are put back at the end, even after a failure.
 */
import { expect, it } from 'vitest'

/**
 * The prototype that all built-in iterators share, two steps above an iterator of an array.
 */
const iterators = Object.getPrototypeOf(Object.getPrototypeOf([].values()))

/** What an old web view lacks, and something that takes it. */
const missing: readonly [owner: object, name: PropertyKey, use: () => unknown][] = [
  [
    Promise,
    'withResolvers',
    () => {
      const { promise, resolve } = call(Promise, 'withResolvers')
      resolve('done')
      return promise
    },
  ],
  [
    Promise,
    'try',
    () => call(Promise, 'try', fail, 'early').catch((error: Error) => error.message),
  ],
  [
    Map.prototype,
    'getOrInsertComputed',
    () => {
      // The size shows when a value was computed: "b" gets 1, as the map has one entry until then.
      // A second computation for "b" would give 2.
      const map = new Map([['a', 1]])
      const values = ['a', 'b', 'b'].map(key =>
        call(map, 'getOrInsertComputed', key, () => map.size),
      )
      return [values, [...map]]
    },
  ],
  [iterators, 'some', () => [2, 5].map(limit => call([1, 3].values(), 'some', isOver(limit)))],
  [iterators, 'find', () => [2, 5].map(limit => call([1, 3].values(), 'find', isOver(limit)))],
  [Uint8Array.prototype, 'toHex', () => call(new Uint8Array([0, 10, 255]), 'toHex')],
  [
    ArrayBuffer.prototype,
    'transferToFixedLength',
    () => new Uint8Array(call(new Uint8Array([1, 2, 3]).buffer, 'transferToFixedLength', 2)),
  ],
  [
    RegExp,
    'escape',
    () => new RegExp(`^${call(RegExp, 'escape', '(a+b)/[c]?')}$`, 'u').test('(a+b)/[c]?'),
  ],
  [URL, 'parse', () => [String(call(URL, 'parse', '/a', 'https://b.c')), call(URL, 'parse', '/a')]],
  [
    AbortSignal,
    'any',
    () => {
      const controllers = [new AbortController(), new AbortController()]
      const signal = call(
        AbortSignal,
        'any',
        controllers.map(({ signal }) => signal),
      )
      const before = signal.aborted
      // The second one aborts, so following only the first signal wouldn't do.
      controllers[1]!.abort('closed')
      return [before, signal.aborted, signal.reason]
    },
  ],
  [Blob.prototype, 'bytes', () => call(new Blob(['ab']), 'bytes')],
  [Response.prototype, 'bytes', () => call(new Response('ab'), 'bytes')],
  [
    ReadableStream.prototype,
    Symbol.asyncIterator,
    async () => {
      const sizes: number[] = []
      for await (const chunk of new Blob(['abc']).stream()) sizes.push(chunk.length)
      return sizes
    },
  ],
]

it('gives an old web view what the PDF library needs', async () => {
  // Has to be finished before anything is deleted, as these are the platform's results.
  const expected = await Promise.all(missing.map(([, , use]) => use()))
  const own = missing.map(([owner, name]) => [owner, name, Reflect.get(owner, name)] as const)
  for (const [owner, name] of own) Reflect.deleteProperty(owner, name)
  try {
    // Imported only here, since the module adds what is missing as it loads. A static import would
    // run before the deletion and find nothing to add.
    await import('./newer-functions.ts')
    for (const [owner, name, value] of own)
      expect(Reflect.get(owner, name), String(name)).not.toBe(value)
    // The same uses again. `call` looks the function up by name each time, so it now gets the
    // replacement.
    expect(await Promise.all(missing.map(([, , use]) => use()))).toEqual(expected)
  } finally {
    for (const [owner, name, value] of own) {
      // Defined rather than assigned, so that it isn't enumerable, as built-in functions aren't.
      Object.defineProperty(owner, name, { value, configurable: true, writable: true })
    }
  }
})

/** The types don't know all of these functions. */
// biome-ignore lint/suspicious/noExplicitAny: each gives something else
function call(owner: object, name: PropertyKey, ...values: unknown[]): any {
  return Reflect.get(owner, name).apply(owner, values)
}

/**
 * Throws at once instead of giving a rejected promise, which `Promise.try` has to turn into one.
 */
function fail(message: string): never {
  throw new Error(message)
}

/**
 * Of 1 and 3, a limit of 2 lets 3 pass and a limit of 5 nothing, so both outcomes are tried.
 */
function isOver(limit: number) {
  return (item: number) => item > limit
}
