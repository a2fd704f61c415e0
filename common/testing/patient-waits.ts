import { inject, vi } from 'vitest'

declare module 'vitest' {
  interface ProvidedContext {
    /** ms that a test waits for a state, as the configuration of the tests has it */
    patience: number
  }
}

type WaitOptions = number | { timeout?: number; interval?: number } | undefined

// `expect.poll` takes its limit from the configuration. These two would give up after a second.
const withLimit = (options: WaitOptions) =>
  typeof options === 'number' ? options : { timeout: inject('patience'), ...options }

const { waitFor, waitUntil } = vi
vi.waitFor = (callback, options) => waitFor(callback, withLimit(options))
vi.waitUntil = (callback, options) => waitUntil(callback, withLimit(options))
