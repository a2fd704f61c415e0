import { Deferred } from '#common/waiting/deferred.ts'

/** s that the library may take for a file that is there: a busy device takes ten for a small one */
const longestReading = 20
/** What it looks through on a slow phone where a file has lost its index */
const bytesPerSecond = 5_000_000

/** The library reads the file without coming to an end. */
export class EndlessReadingError extends Error {}

/** Bounds the time in which the library makes a document of a file. Waiting for the network is no reading. */
export class ReadingLimit {
  #secondsLeft = Number.POSITIVE_INFINITY
  #timer: ReturnType<typeof setInterval> | undefined
  readonly #end = new Deferred<never>()

  /** The file's length in bytes, as soon as all of it has arrived. */
  constructor(arrival: Promise<number>) {
    void arrival.then(length => {
      this.#secondsLeft = longestReading + length / bytesPerSecond
    })
  }

  /** What the library gives, or an error when the time is up. */
  async hold<T>(document: Promise<T>): Promise<T> {
    this.start()
    try {
      return await Promise.race([document, this.#end.promise])
    } finally {
      this.pause()
    }
  }

  start(): void {
    this.pause()
    // Second by second: a phone that sleeps meanwhile doesn't use the time up.
    this.#timer = setInterval(() => {
      this.#secondsLeft -= 1
      if (this.#secondsLeft > 0) return
      this.#end.reject(new EndlessReadingError('The file takes too long to read.'))
    }, 1000)
  }

  pause(): void {
    clearInterval(this.#timer)
  }
}
