import { expect, it } from 'vitest'
import { getScriptRules } from '#office/text/characters/script-rules.ts'

performance.setResourceTimingBufferSize(5000)
const { prepareText } = await import('./document-entry.ts')
await import('#office/presentation/viewer/presentation-entry.ts')

it('reads documents and slides without what changes them, selects in them or raises older ones', () => {
  const loaded = performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname)
  expect(loaded).toContain('/office/presentation/viewer/presentation-entry.ts')
  expect(loaded.filter(path => /\/(editing|migration)\/|selection-kinds/.test(path))).toEqual([])
})

it('loads the rules for other than Latin letters with the first text that has any', async () => {
  await prepareText('{"text":"L’été — 12 €"}')
  expect(getScriptRules()).toBeUndefined()
  await prepareText('{"text":"文字"}')
  expect(getScriptRules()).toBeDefined()
})
