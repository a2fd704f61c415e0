/*
 * Opens a real editor, asks its indicator controls for marks and checks which of them can be seen
 * in the page. The controls only note what is asked for and draw it at a flush, so a test changes
 * a selection, awaits `draw` and then looks for elements by class. Positions are offsets into the
 * text of the first paragraph, which `select` turns into document positions.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { ReplaceStep } from '#office/editing/steps/replace-step.ts'
import { viewTransforms } from '#office/editing/transforms/view-transforms.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { TextSelection } from '#office/model/selection/text-selection.ts'
import { documentOf } from '#office/schema/testing/document-of.ts'
import { EditorView } from '#office/view/core/view/editor-view.ts'
import { documentPlugins } from '../document-plugins.ts'
import { documentPositionPlugins } from './document-position-plugins.ts'

/** An editor of one paragraph of three lines and an empty one. */
async function openEditor() {
  const marks = [{ _: 'font_size', value: 12 }] as never
  // A break stands before each text but the first and takes one position, so "first" covers
  // offsets 0 to 5, "second" 6 to 12 and "third" 13 to 18.
  const content: NodeJson[] = ['first', 'second', 'third'].flatMap((text, index) => [
    ...(index ? [{ type: 'hard_break' }] : []),
    { type: 'text', text, marks },
  ])
  const view = new EditorView({
    doc: documentOf({ type: 'paragraph', content }, { type: 'paragraph' }),
    place: document.body,
    transforms: viewTransforms,
    plugins: [
      ...documentPlugins.filter(spec => spec.getName() !== 'viewer'),
      ...documentPositionPlugins,
    ],
  })
  // `shown` searches the whole document, so marks of an editor that stayed in the page would be
  // counted in the next test.
  onTestFinished(() => {
    view.destroy()
    view.wrapper.remove()
  })
  // One step leads into the area and one into its first paragraph, which puts offset 0 before the
  // "f" of "first".
  const start = view.doc.queryChildResolvedPos('EditArea')!.pos + 2
  const select = (anchor: number, head = anchor) =>
    TextSelection.create(view.doc, start + anchor, start + head).toMultiSelection()!
  // The await lets microtasks that are queued by the flush run before a test looks.
  const draw = async () => {
    view.flush()
    await Promise.resolve()
  }
  await draw()
  const indicators = view.getPlugin('indicator')!
  return { view, indicators, select, draw }
}

/**
 * Marks may be taken off the page or stay there with a class that hides them. Neither kind counts
 * as shown.
 */
const shown = (kind: string) =>
  [...document.querySelectorAll<HTMLElement>(`.DocEngine-indicator-${kind}`)].filter(element =>
    element.checkVisibility(),
  )

it('shows the selection of an editor after each flush', async () => {
  const { view, select, draw } = await openEditor()
  view.select(select(2))
  await draw()
  const [caret, ...others] = shown('cursor-selection')
  expect([others.length, caret!.style.height]).toEqual([0, '19px'])

  view.select(select(2, 8))
  await draw()
  const lines = shown('overlay-selection')
  expect(shown('cursor-selection')).toEqual([])
  const [first, second] = lines.map(line => line.getBoundingClientRect())
  // From "rst" to beyond the line's end, and "se".
  expect([lines.length, first!.left > second!.left]).toEqual([2, true])
  const firstText = lines[0]!.parentElement!.querySelector('[data-orli-inline]')!
  // The selection goes over the break, so its first box reaches about 6 px past the text:
  // `extend_line_end` is on unless a caller turns it off.
  expect(first!.right - firstText.getBoundingClientRect().right).toBeCloseTo(6, 0)
  expect(lines[1]!.style.left).toBe('0px')
})

it('hides the selection while something is dragged', async () => {
  const { view, indicators, select, draw } = await openEditor()
  view.select(select(0))
  indicators.getDropControl().trigger(select(7, 9))
  await draw()
  indicators.getDropControl().trigger(select(9))
  await draw()
  const insertion = Slice.from(view.schema.text('Another types'))
  const end = select(5).selection().from
  // The text goes in at offset 5, before the drop cursor at 9. The document changes and is drawn
  // again during the drag, which must neither bring the caret back nor lose the drop cursor.
  view.apply(view.tr.step(new ReplaceStep(end, end, insertion)))
  await draw()
  expect([shown('cursor-selection').length, shown('cursor-drop').length]).toEqual([0, 1])
  indicators.getDropControl().clear()
  // There is no `draw` in between: clearing the drop cursor has to show the selection at once.
  expect([shown('cursor-selection').length, shown('cursor-drop').length]).toEqual([1, 0])
})

it('shows the name at a caret of others until 3 seconds after the pointer left', async () => {
  const { indicators, select, draw } = await openEditor()
  const collab = indicators.getCollabControl()
  const label = () => shown('cursor-collab')[0]!.lastElementChild!
  collab.trigger('ann', select(1, 4), { name: 'Ann' })
  await draw()
  expect(label().checkVisibility()).toBe(false)

  // The timers are replaced before the pointer leaves, so the wait runs on the fake clock. `draw`
  // still works, as it waits for a promise and not for a timer.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  shown('cursor-collab')[0]!.dispatchEvent(new Event('pointerover'))
  shown('cursor-collab')[0]!.dispatchEvent(new Event('pointerout'))
  vi.advanceTimersByTime(2000)
  // She goes on, and her name goes with her.
  collab.trigger('ann', select(5), { name: 'Ann' })
  await draw()
  // 2000 and 900 ms make 2900, just short of the 3 seconds. The next 200 make 3100, so the wait
  // has to go on from the old caret and not start anew with the new one.
  vi.advanceTimersByTime(900)
  expect([label().textContent, label().checkVisibility()]).toEqual(['Ann', true])
  vi.advanceTimersByTime(200)
  expect(label().checkVisibility()).toBe(false)
})

it('draws what is asked for while others are drawn', async () => {
  const { view, indicators, select, draw } = await openEditor()
  const collab = indicators.getCollabControl()
  // Runs while the caret of "ann" is drawn, when "bob" has a request of his own from before. The
  // later request has to win.
  const onDraw = () => collab.trigger('bob', select(8), { name: 'Bob, moved' })
  collab.trigger('ann', select(1), { name: 'Ann', onDraw })
  collab.trigger('bob', select(4), { name: 'Bob' })
  const selection = indicators.getSelectionControl()
  const color = '#FF0000'
  // The control has already emptied `pending` when this event comes, so the colour becomes a new
  // request, which the drawing under way must not drop. With `once` it is asked for a single time.
  view.addEventListener('beforeDrawSelection', () => selection.trigger({ color }), { once: true })
  selection.trigger()
  await draw()
  // The first drawing takes the requests made above, the second those that came up during the
  // first.
  await draw()
  expect(shown('cursor-collab').map(({ textContent }) => textContent)).toEqual([
    'Ann',
    'Bob, moved',
  ])
  expect(selection.getIndicatorData()?.options.color).toBe(color)
})

it('comes to rest after it has drawn what depends on the pages in view', async () => {
  const { view, indicators, select, draw } = await openEditor()
  for (const control of [indicators.getCollabControl(), indicators.getSelectionControl()]) {
    // Both controls are told that their marks need an update, the case in which one drawing could
    // ask for the next without end.
    vi.spyOn(control, 'boundSelection').mockReturnValue({ update: true })
  }
  view.select(select(1))
  indicators.getCollabControl().trigger('ann', select(1))
  await draw()
  indicators.triggerUpdateIndicator()
  await draw()
  const onFlush = vi.fn()
  view.addEventListener('flush', onFlush)
  await new Promise(resolve => setTimeout(resolve, 100))
  expect(onFlush).not.toHaveBeenCalled()
})
