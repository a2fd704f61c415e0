// Loads before the PDF library, in the page and in its worker: the library counts on functions that many web
// views lack.
import { addMissing } from '../compatibility.ts'
import { hexDigits } from '../hex-digits.ts'
import { Deferred } from '../waiting/deferred.ts'

/**
 * The part of a `Map` that the function below relies on.
 */
interface Lookup<Key, Value> {
  has(key: Key): boolean
  get(key: Key): Value | undefined
  set(key: Key, value: Value): unknown
}

const ofLookups = {
  getOrInsertComputed<Key, Value>(
    this: Lookup<Key, Value>,
    key: Key,
    compute: (key: Key) => Value,
  ): Value | undefined {
    // Asks `has`, so that a stored `undefined` counts as present and isn't computed again. If
    // `compute` throws, nothing is stored.
    if (!this.has(key)) this.set(key, compute(key))
    return this.get(key)
  },
}

const ofIterators = {
  some<Item>(this: Iterable<Item>, test: (item: Item) => unknown): boolean {
    // Returning early also closes an iterator that can be closed, such as a generator, so no more
    // can be taken from it. With no items the answer is false.
    for (const item of this) if (test(item)) return true
    return false
  },
  find<Item>(this: Iterable<Item>, test: (item: Item) => unknown): Item | undefined {
    for (const item of this) if (test(item)) return item
  },
}

const ofBodies = {
  async bytes(this: Blob | Response): Promise<Uint8Array> {
    return new Uint8Array(await this.arrayBuffer())
  },
}

const ofStreams = {
  async *[Symbol.asyncIterator]<Chunk>(this: ReadableStream<Chunk>): AsyncGenerator<Chunk> {
    // Locks the stream to this loop until the lock is released below.
    const reader = this.getReader()
    try {
      for (;;) {
        const { value, done } = await reader.read()
        if (done) return
        yield value
      }
    } finally {
      // Also runs when the loop is left early or fails. Cancelling has to come first, because a
      // reader without its lock can't cancel the stream.
      await reader.cancel()
      reader.releaseLock()
    }
  },
}

/**
 * Aborts with the reason of whichever signal is first. With an empty list it never does.
 */
function anySignal(signals: readonly AbortSignal[]): AbortSignal {
  const any = new AbortController()
  for (const signal of signals) {
    // A signal that has already aborted sends no further event, so it has to be asked. Later calls
    // of `abort` don't change the first reason.
    if (signal.aborted) any.abort(signal.reason)
    // Once the joint signal aborts, its own signal removes the listeners from the others, which
    // may live much longer.
    signal.addEventListener('abort', () => any.abort(signal.reason), { signal: any.signal })
  }
  return any.signal
}

// As `try` is async, an error that `run` throws at once becomes a rejection.
addMissing(Promise, {
  withResolvers: () => new Deferred<unknown>(),
  try: async (run: (...values: unknown[]) => unknown, ...values: unknown[]) => run(...values),
})
addMissing(Map.prototype, ofLookups)
addMissing(Object.getPrototypeOf(Object.getPrototypeOf([].values())), ofIterators)
addMissing(Uint8Array.prototype, {
  toHex(this: Uint8Array) {
    return hexDigits(this)
  },
})
addMissing(ArrayBuffer.prototype, {
  transferToFixedLength(this: ArrayBuffer, length: number) {
    return this.slice(0, length)
  },
})
// Puts a backslash before each sign with a meaning in a pattern: "a+b" becomes "a\+b". All of
// these may be escaped under the `u` flag, too.
addMissing(RegExp, { escape: (text: string) => text.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&') })
// The constructor throws for what it can't parse, so that is asked first, and the answer is null.
addMissing(URL, {
  parse: (url: string, base?: string | URL) =>
    URL.canParse(url, base) ? new URL(url, base) : null,
})
addMissing(AbortSignal, { any: anySignal })
addMissing(Blob.prototype, ofBodies)
addMissing(Response.prototype, ofBodies)
addMissing(ReadableStream.prototype, ofStreams)
