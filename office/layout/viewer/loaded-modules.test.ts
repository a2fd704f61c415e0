/*
 * Checks which modules are loaded and when, by the browser's list of fetched resources or by what
 * the scripts hold afterwards. The list only grows while the page lives, so a module counts as not
 * yet loaded only if no earlier test has needed it.
 */
import { expect, it, onTestFinished } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { exampleDocument } from '#office/schema/testing/example-document.ts'

// Browsers stop recording when the buffer is full, by default at about 250 entries. It has to be
// enlarged before the modules load, hence the imports by `await` below: static ones would run
// first.
performance.setResourceTimingBufferSize(5000)
const { createScripts, prepareDocument, prepareText } = await import('./document-entry.ts')
await import('#office/presentation/viewer/presentation-entry.ts')

it('reads documents and slides without what changes them, selects in them or raises older ones', () => {
  const loaded = performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname)
  // Shows that loading is recorded at all; with an empty list the next check would pass for
  // nothing.
  expect(loaded).toContain('/office/presentation/viewer/presentation-entry.ts')
  expect(loaded.filter(path => /\/(editing|migration)\/|selection-kinds/.test(path))).toEqual([])
})

it('loads the rules for other than Latin letters with the first text that has any', async () => {
  const scripts = createScripts()
  await prepareText(scripts, '{"text":"L’été — 12 €"}')
  // Many texts name a font for letters that they don't have.
  await prepareText(scripts, '{"_":"font_family","value":"Cambria","eastAsia":"ＭＳ 明朝"}')
  // Accents, dashes and the euro sign don't call for the rules, nor does a font name outside of a
  // text.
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
  // Naming a direction is enough, even if it is "ltr".
  await prepareText(scripts, '{"_":"text_direction","value":"ltr"}')
  expect(isLoaded()).toBe(true)
})

it('loads the outline of a rare shape before it is drawn, and draws a box without', async () => {
  const star: NodeJson = {
    type: 'shape',
    attrs: { id: 'star', config: { type: 'star12', width: 50, height: 50, alignment: 'break' } },
    content: [{ type: 'text_box', content: [{ type: 'paragraph' }] }],
  }
  const content = exampleDocument.content!.map(part =>
    part.type === 'invisible' ? { ...part, content: [star] } : part,
  )
  const documentWithStar = { ...exampleDocument, content }
  const countCorners = async (doc: NodeJson) => {
    const view = globalThis.Vellumra.createDocEngine({ place: document.body, doc })
    onTestFinished(() => view.destroy())
    await view.nextTick()
    const outline = view.content.querySelector('[orligraph=star] path')!.getAttribute('d')!
    return outline.match(/L/g)?.length
  }
  // Has to come before `prepareDocument`, which loads the outline. A box is a move and 3 lines;
  // the star has 12 points and 12 notches, so 24 corners and 23 lines.
  expect(await countCorners(documentWithStar)).toBe(3)
  const { doc } = await prepareDocument({ doc: documentWithStar })
  expect(await countCorners(doc)).toBe(23)
})
