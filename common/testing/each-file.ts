import { afterAll, beforeEach, vi } from 'vitest'
import './patient-waits.ts'
import { restPointer } from './rested-pointer.ts'

beforeEach(restPointer)

// Test files that share a page would find each other's spies, and count what these have seen.
afterAll(() => {
  vi.restoreAllMocks()
})
