/*
 * Opens views on small documents and checks their defaults, settings, events, marking of a
 * selected node, printing and cleaning up. Changes to the selection are followed by a flush before
 * the page is looked at. The memory test builds its view directly and has the browser collect
 * garbage, to prove that a closed view lets go of its document.
 */
import { expect, it, vi } from 'vitest'
import { askDevTools } from '#common/testing/dev-tools.ts'
import { paragraph, testDocument, testSchema } from '#office/model/testing/test-schema.ts'
import { HiddenRegionPlugin } from '../../plugins/hidden-region.ts'
import { logEvents, openView } from '../../testing/test-view.ts'
import { DrawPlugin } from '../draw/draw-plugin.ts'
import { logger } from '../logger.ts'
import { PluginSpec } from '../plugin-host/plugin-spec.ts'
import { EditorView } from './editor-view.ts'
import type { ViewListeners } from './view-events.ts'

it('shows an empty document of the schema, to nobody in particular', () => {
  const view = openView({ schema: testSchema, mode: undefined })
  // No document was given, so the view fills one from the schema.
  expect(view.doc.toString()).toBe('doc(paragraph)')
  expect([view.getMode(), view.getUserId(), view.getUserName(), view.getLocale()]).toEqual([
    'editor',
    0,
    '',
    'en_US',
  ])
  // The wrapper carries the layout measures as inline styles, which are cut out here. The pattern
  // replaces the first style attribute only.
  expect(view.wrapper.outerHTML.replace(/ style="[^"]*"/, '')).toBe(
    '<div class="DocEngine"><div class="DocEngine-content" pm-container="true"></div></div>',
  )
  expect(() => new EditorView({})).toThrow('You must specify a schema in options.')
  // A copy of a schema is another object, and the view compares schemas by identity.
  expect(() => openView({ schema: testSchema.copy(), doc: testDocument(paragraph()) })).toThrow(
    "Given schema does not correspond to doc's schema",
  )
})

it('tells of settings that changed, and only of those', () => {
  const view = openView({ userInfo: { id: 7, name: 'Ada' } })
  const changed = vi.fn()
  view.addEventListener('userInfoChange', changed)
  view.addEventListener('localeChange', changed)
  // A new object with equal contents doesn't count as a change.
  view.setUserInfo({ id: 7, name: 'Ada' })
  view.setLocale('en_US')
  expect(changed).not.toHaveBeenCalled()
  view.setUserInfo({ id: 7, name: 'Bob' })
  // Listeners get the new value first, then the old one.
  expect(changed).toHaveBeenCalledWith({ id: 7, name: 'Bob' }, { id: 7, name: 'Ada' })
})

it('allows a viewer to look, not to write', () => {
  const view = openView()
  expect([view.isPermission('previewable'), view.isWritable(), view.isReadable()]).toEqual([
    true,
    false,
    false,
  ])
})

it('marks the element of the selected node', () => {
  // The view sets up this marking only for a schema named "document", so the test schema is copied
  // under that name.
  const schema = testSchema.copy({ name: 'document' })
  const view = openView({ schema, plugins: [new PluginSpec(DrawPlugin)] })
  const marked = () => [...view.content.querySelectorAll('.DocEngine-selectednode')]
  view.selectNode(0)
  view.flush()
  expect(marked()).toEqual([view.doc.child(0).dom])
  view.selectText(1)
  view.flush()
  expect(marked()).toEqual([])
})

it('knows just its own events', () => {
  // The cast gets the name past the type check, so that the lookup at run time is what throws.
  const name = 'nonsense' as keyof ViewListeners & string
  expect(() => openView().addEventListener(name, () => {})).toThrow(
    'There is no subscription named `nonsense`.',
  )
})

it('prints whatever its plugins do, and has them clean up', async () => {
  const view = openView()
  const report = vi.spyOn(logger, 'error').mockImplementation(() => {})
  const failure = new Error('no ink')
  const log = logEvents(view, 'beforePrint', 'flush', 'afterPrint')
  // A listener that fails is reported to the logger and doesn't keep the callback from running.
  view.addEventListener('beforePrint', () => Promise.reject(failure))
  // `push` returns the new length: the text comes third, after "beforePrint" and "flush", so the
  // print resolves to 3.
  expect(await view.print({ copies: 2 }, ({ copies }) => log.push(`${copies} copies`))).toBe(3)
  expect(log).toEqual(['beforePrint', 'flush', '2 copies', 'afterPrint'])
  expect(report).toHaveBeenCalledWith('Failed to handle preprocessing before print.', failure)
  // The caller gets the callback's own error, and "afterPrint" is still raised, so that plugins
  // can put the view back.
  await expect(view.print({}, () => Promise.reject(failure))).rejects.toBe(failure)
  expect(log.at(-1)).toBe('afterPrint')
  report.mockRestore()
})

it('leaves nothing in memory once it is closed', async () => {
  const plugins = [new PluginSpec(HiddenRegionPlugin), new PluginSpec(DrawPlugin)]
  // The view is a local of this function, so no variable of the test holds it during the
  // collection; a weak reference doesn't keep its target.
  const close = () => {
    const view = new EditorView({ schema: testSchema, plugins })
    view.flush()
    // Points the shared handle at this view's content. Unless `destroy` moves it elsewhere, it
    // would keep the document in memory.
    view.fly(view.content)
    view.getPlugin('hidden_region')!.add('kept', () => document.createElement('i'))
    view.destroy()
    return new WeakRef(view.doc)
  }
  const doc = close()
  // Each retry asks for another collection before it looks again.
  await vi.waitFor(async () => {
    await askDevTools('HeapProfiler.collectGarbage')
    expect(doc.deref()).toBeUndefined()
  })
})

it('tells its style sheets the distances that layout counts with', () => {
  const { wrapper } = openView()
  // The constructor copies the measures to the wrapper as custom properties, which everything
  // inside it inherits.
  expect(wrapper.style.getPropertyValue('--orli-o-cell-padding')).toBe('6px')
})
