import { expect, it } from 'vitest'

performance.setResourceTimingBufferSize(5000)
await import('./document-entry.ts')
await import('#office/presentation/viewer/presentation-entry.ts')

it('reads documents and slides without what changes them or raises older ones', () => {
  const loaded = performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname)
  expect(loaded).toContain('/office/presentation/viewer/presentation-entry.ts')
  expect(loaded.filter(path => /\/(editing|migration)\//.test(path))).toEqual([])
})
