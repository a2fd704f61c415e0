/*
 * Checks the fitting box for a given view size and header setting.
 */
import { expect, it } from 'vitest'
import { useConfigStore } from './config.ts'
import { useViewStore } from './view.ts'

it('fits documents between the header and the floating bar', () => {
  const view = useViewStore()
  useConfigStore().init({ rootEl: document.body })
  view.updateSize({ width: 400, height: 720 })
  // 720 less 60 for the header and 60 for the bar leaves 600; the centre is at 60 + 600 / 2 = 360.
  expect(view.fitRect).toEqual({ left: 0, top: 60, width: 400, height: 600 })
  expect(view.fitCenter).toEqual({ x: 200, y: 360 })

  useConfigStore().init({ rootEl: document.body, hideHeader: true, extraTop: 40 })
  expect(view.fitRect).toEqual({ left: 0, top: 0, width: 400, height: 660 })
  // The extra 40 moves paged content, not the fitting box.
  expect(view.topInterval).toBe(40)

  view.updateSize({ width: 10, height: 50 })
  // 50 - 60 would be -10, so the height stops at 0.
  expect(view.fitHeight).toBe(0)
})
