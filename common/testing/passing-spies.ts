import { afterAll, vi } from 'vitest'

// Test files that share a page would find each other's spies, and count what these have seen.
afterAll(() => {
  vi.restoreAllMocks()
})
