/*
 * Runs `printIFrame` with a real frame but a simulated print dialog, and checks its result, the
 * order of its callbacks and the removal of the frame. One handler serves all cases.
 */
import { describe, expect, it, vi } from 'vitest'
import { createEventBus } from '#om/shell/viewer/event-bus.ts'
import { ViewContext } from '#om/shell/viewer/view-context.ts'
import { PrintableViewHandler } from './printable-view-handler.ts'

describe('printing through a frame', () => {
  const handler = new PrintableViewHandler(new ViewContext(createEventBus()))

  it('ends with true after the print dialog, and leaves no frame behind', async () => {
    const steps: string[] = []
    const printed = await handler.printIFrame(
      async frame => {
        const target = frame.contentWindow!
        // Standards mode; a frame without a doctype would report `BackCompat` and lay out by
        // quirks rules.
        expect(frame.contentDocument!.compatMode).toBe('CSS1Compat')
        // Stands in for the dialog and fires the events around it that a browser would.
        target.print = () => {
          target.dispatchEvent(new Event('beforeprint'))
          steps.push('print')
          target.dispatchEvent(new Event('afterprint'))
        }
        return true
      },
      () => steps.push('before'),
      () => steps.push('after'),
    )
    expect(printed).toBe(true)
    expect(steps).toEqual(['before', 'print', 'after'])
    expect(document.querySelector('.orli-om-printer')).toBe(null)
  })

  it.each([
    ['could not fill it', async () => false],
    ['throws', () => Promise.reject(new Error('broken'))],
  ])('gives false when the caller %s', async (_case, render) => {
    vi.spyOn(console, 'error').mockImplementation(() => {})
    // A rejected render must also resolve to false rather than reach the caller as an error.
    expect(await handler.printIFrame(render)).toBe(false)
    expect(document.querySelector('.orli-om-printer')).toBe(null)
  })
})
