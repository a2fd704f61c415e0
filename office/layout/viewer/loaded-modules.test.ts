import { expect, it } from 'vitest'

performance.setResourceTimingBufferSize(5000)
const { createScripts, prepareText } = await import('./document-entry.ts')
await import('#office/presentation/viewer/presentation-entry.ts')

it('reads documents and slides without what changes them, selects in them or raises older ones', () => {
  const loaded = performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname)
  expect(loaded).toContain('/office/presentation/viewer/presentation-entry.ts')
  expect(loaded.filter(path => /\/(editing|migration)\/|selection-kinds/.test(path))).toEqual([])
})

it('loads the rules for other than Latin letters with the first text that has any', async () => {
  const scripts = createScripts()
  await prepareText(scripts, '{"text":"L’été — 12 €"}')
  // Many texts name a font for letters that they don't have.
  await prepareText(scripts, '{"_":"font_family","value":"Cambria","eastAsia":"ＭＳ 明朝"}')
  expect(scripts.rules).toBeUndefined()
  await prepareText(scripts, '{"text":"文字"}')
  expect(scripts.rules).toBeDefined()
})

it('loads the order of texts with the first one that may run from right to left', async () => {
  const isLoaded = () =>
    performance.getEntriesByType('resource').some(({ name }) => name.includes('/line-order.ts'))
  const scripts = createScripts()
  await prepareText(scripts, '{"text":"L’été — 文字"}')
  expect(isLoaded()).toBe(false)
  await prepareText(scripts, '{"_":"text_direction","value":"ltr"}')
  expect(isLoaded()).toBe(true)
})
