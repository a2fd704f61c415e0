/*
 * Opens a deck of 60 slides in the mounted viewer while a faked worker reads it piece by piece.
 * The worker's parse call converts a few slides, then waits; each readNext call notes which pages
 * are in view and converts a few more. The test jumps far down, checks that the slides there come
 * first, then lets parse finish and compares the result with what was on the screen before.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { createApp } from 'vue'
import { Deferred } from '#common/waiting/deferred.ts'
import type { PagesInView } from '#converter/api.ts'
import { FileImages } from '#converter/images/file-images.ts'
import { convertBySlide } from '#converter/pptx/convert-pptx.ts'
import { makeDeck, place, shape } from '#converter/pptx/testing/convert-deck.ts'
import { officeWorker } from '#om/office/worker-client.ts'
import { useConfigStore } from '#om/shell/stores/config.ts'
import { pinia } from '#om/shell/stores/pinia.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { ItemState } from '#om/shell/types/item-state.ts'
import { createEventBus } from '#om/shell/viewer/event-bus.ts'
import { ViewContext } from '#om/shell/viewer/view-context.ts'
import { Item, ItemView, type OMPptxView, ViewHandler } from './module.ts'
// Loaded with the test, so that files open at once.
import '#office/presentation/viewer/presentation-entry.ts'

const slideCount = 60

/** Reads a few slides whenever others come into view, and the rest when it is told to. */
function slowReader() {
  const file = makeDeck({
    slides: Array.from({ length: slideCount }, (_, at) => shape(place(0, 0, 90, 30), `A${at}`)),
  })
  // Keeps parse from returning, and with it the file from being fully read, until `finish` is
  // called.
  const end = new Deferred()
  let inView: PagesInView = { first: 0, last: 0 }
  // One generator shared by parse and readNext: each goes on where the other stopped.
  let steps: ReturnType<typeof convertBySlide> | undefined
  let show: (top: unknown) => void
  const toJson = (payload: unknown) => new Blob([JSON.stringify(payload)])
  const readSome = () => {
    // On busy machines, too, those in view are read together.
    const clock = vi.spyOn(performance, 'now').mockReturnValue(0)
    for (let slide = 0; slide < 5; slide++) {
      const { value } = steps!.next()
      // A step may yield nothing to show.
      if (value) show(value)
    }
    clock.mockRestore()
  }
  vi.spyOn(officeWorker, 'checkEncrypt').mockResolvedValue(true)
  vi.spyOn(officeWorker, 'writeFile').mockResolvedValue()
  vi.spyOn(officeWorker, 'parse').mockImplementation(async (_type, _path, _password, showTop) => {
    steps = convertBySlide(file, new FileImages(file), { findInView: () => inView })
    // Set before the first `readSome`, which calls it; later readNext calls use it too.
    show = top => showTop!(toJson(top), 'pptx', 'images')
    readSome()
    await end.promise
    // What is yielded on the way is dropped here. The generator's return value is what parse
    // answers with.
    for (;;) {
      const { done, value } = steps.next()
      if (done) return { kind: 'pptx', storage: 'images', payload: toJson(value) }
    }
  })
  vi.spyOn(officeWorker, 'readNext').mockImplementation(async (_path, places) => {
    // Has to come before reading, because the converter asks `findInView` for these pages while it
    // steps.
    inView = places
    readSome()
  })
  return { finish: () => end.resolve() }
}

it('shows the slides that somebody goes to before the others are read', async () => {
  const root = document.createElement('div')
  root.style.cssText = 'position: fixed; inset: 0'
  document.body.append(root)
  const app = createApp(ItemView).use(pinia)
  const handler = new ViewHandler(new ViewContext(createEventBus()))
  useConfigStore().init({ rootEl: root, hideHeader: true })
  app.mount(root)
  onTestFinished(() => {
    handler.deactivate()
    app.unmount()
    root.remove()
  })
  useViewStore().updateSize({ width: 1000, height: 800 })

  const { finish } = slowReader()
  const item = new Item({ id: 1, name: 'a.pptx', size: 1, blob: new Blob(['a']) })
  handler.activate(item)
  const slides = () => [...root.querySelectorAll<HTMLElement>('.orli-o-slide-slide')]
  const texts = () => slides().map(slide => slide.textContent)
  // The first slide must be there before the jump, as a sign that the view stands and can scroll.
  await expect.poll(() => texts()[0]).toBe('A0')

  const view = handler.getPageView() as InstanceType<typeof OMPptxView>
  const scrollable = view.getScrollable()
  // Kept from before the jump, to compare ids and count with at the end.
  const places = slides()
  scrollable.scrollTo(null, places[40]!.offsetTop)
  const { scrollTop } = scrollable
  await expect.poll(() => texts()[41]).toBe('A41')
  // Slides ten or so before and after the goal are still empty, so it was not reached by reading
  // everything in between.
  expect([texts()[30], texts()[50]]).toEqual(['', ''])
  const seen = slides()[41]!

  finish()
  await expect.poll(() => item.getState()).toBe(ItemState.SUCCESS)
  await expect.poll(texts).toEqual(places.map((_, at) => `A${at}`))
  // Filling in the rest must not disturb somebody who is reading: ids, the slide in view and the
  // scroll position stay as noted.
  expect(slides().map(({ id }) => id)).toEqual(places.map(({ id }) => id))
  expect([slides()[41], scrollable.scrollTop]).toEqual([seen, scrollTop])
})
