/*
 * Checks how pending steps become the state of a view, and what is left when a transform is
 * refused, fails or is stale. The expected values rest on a starting text of `ab` whose first
 * character is at position 1.
 */
import { describe, expect, it, vi } from 'vitest'
import type { EditorTransform } from '#office/editing/transforms/editor-transform.ts'
import { insertion, logEvents, openView, replaceText } from '../../testing/test-view.ts'

describe('a transform', () => {
  it('changes the document, and takes selection and watchers along', () => {
    const view = openView()
    const watched = vi.fn()
    const stop = view.watchState(doc => doc.getContentSize(), watched)
    view.selectText(3)
    const log = logEvents(view, 'updateState', 'beforeTransform', 'transform')
    // One character inserted at 1 moves the selection from 3 to 4 and the content size from 4 to
    // 5.
    replaceText(view, 1, 1, 'x')
    expect(view.doc.textDescendants()).toBe('xab')
    expect(view.selection.from).toBe(4)
    expect(log).toEqual(['beforeTransform', 'updateState', 'transform'])
    expect(watched.mock.calls).toEqual([[5, 4]])
    expect(view.getPendingTransform()).toBeUndefined()
    stop()
    // The size changes again here, but the stopped watcher must stay at its one call.
    replaceText(view, 1, 1, 'x')
    expect(watched).toHaveBeenCalledOnce()
  })

  it('may be refused', () => {
    const view = openView()
    const { doc } = view
    // Returning true refuses the transform. The root must then be the very same object, not an
    // equal one.
    view.addEventListener('filterTransform', () => true)
    const log = logEvents(view, 'beforeTransform', 'transform')
    replaceText(view, 1, 1, 'x')
    expect(view.doc).toBe(doc)
    expect([log, view.getPendingTransform()]).toEqual([[], undefined])
  })

  it.each<[string, (tr: EditorTransform) => unknown]>([
    ['its own check', tr => tr.setNodeAttrs(99, {})],
    ['the model', tr => tr.deleteNode(2)],
  ])('with a change that %s refuses leaves nothing to the next one', (_, change) => {
    const view = openView()
    const { tr } = view
    // The step with `x` works and is pending when the second change throws, so `x` must be missing
    // from the final text.
    expect(() => change(tr.step(insertion(view, 1, 1, 'x')))).toThrow()
    expect(view.tr).not.toBe(tr)
    replaceText(view, 3, 3, 'y')
    expect(view.doc.textDescendants()).toBe('aby')
  })

  it('that changes nothing raises nothing', () => {
    const view = openView()
    const log = logEvents(view, 'beforeTransform', 'updateState')
    // True means that nobody refused, not that something changed.
    expect(view.applyTransform(view.tr)).toBe(true)
    expect(log).toEqual([])
  })

  it('has to start from the current state', () => {
    const view = openView()
    const { tr } = view
    view.clearPendingTransform()
    expect(() => view.apply(tr)).toThrow(
      'Given transformation does not match pending transformation.',
    )
  })
})
