/*
 * Tests `BreakpointManager` against the real viewport: a case sets a width through `resize`, then
 * compares the names and values the manager gives. The size outlives a case, so each one sets its
 * own before it makes a manager.
 */
import { describe, expect, it, vi } from 'vitest'
import { nextFrames } from '#common/testing/next-frames.ts'
import { resizePage } from '#kit/core/testing/resize-page.ts'
import { BreakpointManager } from './breakpoint-manager.ts'
import { ORDERED } from './breakpoints.ts'

/** Media queries report a new size while the next frame is drawn. */
async function resize(width: number) {
  await resizePage(width, 600)
  // Waits for the page itself to have the width, as frames counted earlier would prove nothing.
  await vi.waitUntil(() => innerWidth === width)
  await nextFrames()
}

describe('the breakpoint manager', () => {
  it('follows the width of the viewport', async () => {
    await resize(800)
    // Made once and kept through two more sizes, which shows that it follows changes and does not
    // just measure at the start.
    const manager = new BreakpointManager()
    expect([manager.current, manager.mobile]).toEqual(['sm', false])
    await resize(700)
    expect([manager.current, manager.mobile]).toEqual(['xs', true])
    await resize(300)
    expect([manager.current, manager.mobile]).toEqual(['xxxs', true])
  })

  it('chooses the value that suits the width', async () => {
    const values = { xl: 'XL', xs: 'XS', md: 'MD' }
    await resize(800)
    const manager = new BreakpointManager()
    // 800 is "sm", which has no value here. Both "md" and "xl" are wide enough: the search from
    // the narrow end finds MD, the one from the wide end XL.
    expect(manager.getSuitableValue(values)).toBe('MD')
    expect(manager.getSuitableValue(values, { ordered: ORDERED.LARGE_FIRST })).toBe('XL')
    await resize(1800)
    // 1800 is beyond "xl", so no key suits and the fallback decides: the widest by default, the
    // narrowest with `SMALL_FIRST`.
    expect(manager.getSuitableValue(values)).toBe('XL')
    expect(manager.getSuitableValue(values, { defaultBreakpointBy: ORDERED.SMALL_FIRST })).toBe(
      'XS',
    )
    expect(manager.getSuitableValue({})).toBeUndefined()
  })

  it('counts as the widest when switched off, and knows nothing when it follows no width', async () => {
    await resize(500)
    // The width of 500 is ignored.
    const off = new BreakpointManager({ active: false })
    expect([off.current, off.mobile]).toEqual(['xxxl', false])
    expect([off.lessAndEqThan('xs'), off.greaterAndEqThan('xxxl')]).toEqual([false, true])

    const blind = new BreakpointManager({ mobileBreakpoint: false })
    // Without a current name every comparison fails, even with the widest, and the value falls
    // back to that of the widest key.
    expect([blind.current, blind.lessAndEqThan('xxxl')]).toEqual(['', false])
    expect(blind.getSuitableValue({ xs: 1, md: 2 })).toBe(2)
  })

  it('takes the query that matched last where custom ones overlap', async () => {
    await resize(800)
    const manager = new BreakpointManager({
      threshold: { xs: '(max-width: 900px)' },
    })
    // 800 is "sm" by the usual queries, but the custom one for "xs" covers it too and wins.
    expect(manager.current).toBe('xs')
    // "tiny" has no place in the order of widths, so it cannot be compared.
    expect(
      new BreakpointManager({ threshold: { tiny: '(max-width: 900px)' } }).lessAndEqThan('xxxl'),
    ).toBe(false)
  })
})
