/*
 * Follows a flush from the request to the settled tick, with a stub in place of the real drawing.
 * The stub's generator adds one element per step, and each step is reported by `drawProgressive`;
 * `flush` comes once the last slice is drawn. The log notes both events with the count of
 * elements, so it shows the order of slices and how far each one got. Other tests break a flush
 * off by errors or by destroying the view, hide the page, or look at the marks for redrawing.
 */
import { describe, expect, it, vi } from 'vitest'
import { paragraph, testDocument } from '#office/model/testing/test-schema.ts'
import { openView } from '../../testing/test-view.ts'
import { EditorPlugin } from '../plugin-host/editor-plugin.ts'
import { PluginSpec } from '../plugin-host/plugin-spec.ts'
import type { EditorView } from '../view/editor-view.ts'

/** Draws as many slices as told, each by adding an element. */
class StubDrawPlugin extends EditorPlugin<{ readonly slices: number }> {
  static override readonly pluginName = 'draw';

  *draw(): Generator<void, void> {
    for (let slice = 1; slice <= this.options.slices; slice++) {
      // The pause comes before a slice, not after it: three slices make two yields, and the
      // generator is done together with its last element. With a pause at the end, `last` could
      // not be told along with that slice.
      if (slice > 1) yield
      this.pm.content.append(document.createElement('p'))
    }
    this.pm.doc.resetRenderRank()
  }
}

function openDrawnView(slices: number): EditorView {
  const view = openView({ plugins: [new PluginSpec(StubDrawPlugin, { slices })] })
  // Keeps frames from drawing before the test is ready. A flush that the test calls itself still
  // runs.
  view.pauseFlush()
  return view
}

/** What each slice reported, and how many elements stood by then. */
function logSlices(view: EditorView): string[] {
  const log: string[] = []
  view.addEventListener('drawProgressive', (_doc, _old, { first, last }) => {
    log.push(`${view.content.childElementCount}${first ? ' first' : ''}${last ? ' last' : ''}`)
  })
  view.addEventListener('flush', () => log.push('flush'))
  return log
}

/**
 * Callbacks for one frame run in the order in which they were requested. Where the view has asked
 * first, its slice is drawn by the time this resolves.
 */
const nextFrame = () => new Promise(resolve => requestAnimationFrame(resolve))

describe('a flush', () => {
  it('draws one slice per frame, and settles the tick once all is drawn', async () => {
    const view = openDrawnView(3)
    const log = logSlices(view)
    const tick = view.nextTick()
    // Those who wait for the same flush share one promise.
    expect(view.nextTick()).toBe(tick)
    await nextFrame()
    await nextFrame()
    expect(log).toEqual([])

    view.resumeFlush()
    view.ensureOperation().progressiveFlush = true
    await nextFrame()
    expect(log).toEqual(['1 first'])
    // Between two slices the view takes no new state, as the rest of the drawing belongs to the
    // present one.
    expect(() => view.setState(testDocument(paragraph()))).toThrow('')
    await tick
    expect(log).toEqual(['1 first', '2', '3 last', 'flush'])
  })

  it('reports a small document once, and one that is drawn at once too', () => {
    const view = openDrawnView(1)
    const log = logSlices(view)
    view.ensureOperation().progressiveFlush = true
    view.flushProgressive()
    expect(log).toEqual(['1 first last', 'flush'])

    const long = openDrawnView(3)
    const longLog = logSlices(long)
    long.ensureOperation().progressiveFlush = true
    long.flushProgressive()
    // Slices 2 and 3 are drawn in one go and reported together, so no entry for 2 appears.
    long.flush()
    expect(longLog).toEqual(['1 first', '3 last', 'flush'])
  })

  it('draws what is in view at once, and goes on after a frame that shows it', async () => {
    const view = openDrawnView(4)
    const log = logSlices(view)
    const tick = view.nextTick()
    view.ensureOperation().progressiveFlush = true
    // The condition holds after the second slice, so two are drawn before the call returns. The
    // third has to wait until a frame has passed.
    view.flushView(() => view.content.childElementCount >= 2)
    await nextFrame()
    expect(log).toEqual(['1 first', '2'])
    await tick
    expect(log).toEqual(['1 first', '2', '3', '4 last', 'flush'])
  })

  it('of what is in view is followed by another, too, when something happened meanwhile', async () => {
    const view = openDrawnView(1)
    // Opens an operation while the flush is ending, which this flush no longer handles.
    view.addEventListener('flush', () => view.ensureOperation(), { once: true })
    view.flushView(() => true)
    expect(view.hasOperation()).toBe(true)
    await expect.poll(() => view.hasOperation()).toBe(false)
  })

  it('that fails tells who waits, and leaves the way free for the next', async () => {
    const view = openDrawnView(1)
    const tick = view.nextTick()
    view.addEventListener(
      'drawProgressive',
      () => {
        throw new Error('no paper')
      },
      { once: true },
    )
    // The error reaches both the caller and whoever awaits the tick.
    expect(() => view.flush()).toThrow('no paper')
    await expect(tick).rejects.toThrow('no paper')
    expect(view.isIdle()).toBe(true)

    const log = logSlices(view)
    const next = view.nextTick()
    view.flush()
    await next
    // The count is 2 because the element from the failed flush still stands; the drawing itself
    // started over, hence `first`.
    expect(log).toEqual(['2 first last', 'flush'])
  })

  it('is followed by another when something happened meanwhile', async () => {
    const view = openDrawnView(1)
    const flushed = vi.fn()
    // Asking for focus calls for another flush. Listening only once keeps this from going on
    // forever.
    view.addEventListener('flush', () => view.focus(), { once: true })
    view.addEventListener('flush', flushed)
    view.flush()
    expect(view.hasFocus({ includeAsyncFocus: true })).toBe(true)
    await view.nextTick()
    expect(flushed).toHaveBeenCalledTimes(2)
  })
})

it('settles a draw tick although nothing has to be drawn', async () => {
  const view = openDrawnView(1)
  view.flush()
  const tick = view.nextTick({ mode: 'draw' })
  view.flush()
  await tick
  await view.nextTick({ mode: 'task' })
  // Still one element: the second flush settled the tick without drawing.
  expect(view.content.childElementCount).toBe(1)
})

it('ends with the view, in the middle of a drawing', async () => {
  const view = openDrawnView(3)
  const log = logSlices(view)
  view.ensureOperation().progressiveFlush = true
  const tick = view.nextTick()
  view.flushProgressive()
  view.destroy()
  await expect(tick).rejects.toThrow('The view was destroyed.')
  // Gives a leftover slice the chance to show up in the log, which must stay as it was.
  await nextFrame()
  expect(log).toEqual(['1 first'])
  await expect(view.nextTick()).rejects.toThrow('The view was destroyed.')
})

it('ends with the view that is destroyed when it has drawn', () => {
  const view = openDrawnView(1)
  const log = logSlices(view)
  const scroll = vi.spyOn(view, 'doScroll')
  view.addEventListener('flush', () => view.destroy())
  view.addEventListener('afterFlush', () => log.push('afterFlush'))
  // Asks for a scroll that would follow the flush, so that its absence below means something.
  view.ensureOperation().scrollIntoView = true
  view.flush()
  expect(log).toEqual(['1 first last', 'flush'])
  expect(scroll).not.toHaveBeenCalled()
})

it('goes on by timer while the page is hidden', async () => {
  const view = openDrawnView(1)
  const frames = vi.spyOn(window, 'requestAnimationFrame')
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  view.resumeFlush()
  document.dispatchEvent(new Event('visibilitychange'))
  // Forgets frames requested before the view learned that the page is hidden.
  frames.mockClear()
  await view.nextTick()
  view.markAllDirty()
  expect(frames).not.toHaveBeenCalled()

  visibility.mockRestore()
  document.dispatchEvent(new Event('visibilitychange'))
  // The work left by `markAllDirty` moves from the timer to a frame as soon as the page is
  // visible.
  expect(frames).toHaveBeenCalledOnce()
  frames.mockRestore()
})

it('marks what has to be drawn anew, and the way there', () => {
  // Positions: paragraph 0 to 4, quote 4 to 12 with two paragraphs from 5 and 8.
  const quote = { type: 'quote', content: [paragraph('c'), paragraph('d')] }
  const doc = testDocument(paragraph('ab'), quote)
  const view = openView({ doc })
  const marked = () => {
    const levels = [...view.dirtyNodes].map(([node, level]) => `${node.name} ${level}`)
    view.dirtyNodes.clear()
    return levels
  }
  view.dirtyNodes.clear()
  // The first paragraph of the quote starts at 5. It is marked 2 itself, and the nodes around it
  // 1.
  view.markNodeDirty(5)
  expect(marked()).toEqual(['doc 1', 'quote 1', 'paragraph 2'])
  // The range ends at 8, between the two paragraphs, so the second one isn't touched.
  view.markRangeDirty(5, 8)
  expect(marked()).toEqual(['doc 1', 'quote 1', 'paragraph 2'])
  // From inside the first paragraph to inside the quote, only the document holds both ends. Its
  // two children are marked whole, and nothing within the quote is marked separately.
  view.markRangeDirty(1, 6)
  expect(marked()).toEqual(['doc 1', 'paragraph 2', 'quote 2'])
  // Position 2 lies between the letters of `ab`, where no node starts.
  expect(() => view.markNodeDirty(2)).toThrow('given position is not a node.')
})
