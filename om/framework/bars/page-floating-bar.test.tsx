/*
 * Mounts the paper's floating bar as a real app in the browser and works it with clicks, mouse
 * events and touches. Each test gets a fresh app, while the stores for the zoom, the hand tool and
 * the bar's position are shared by the tests. A click goes from a button through the nested bars
 * to a store, and the props read back from the stores draw the bar again.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { userEvent } from 'vitest/browser'
import { type App, createApp } from 'vue'
import { IconManagerPlugin } from '#kit/core/icon/icon-manager.ts'
import { PopupManagerPlugin } from '#kit/core/popup/popup-manager.ts'
import { BreakpointManagerPlugin } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { viewerIcons } from '#om/shell/icons/viewer-icons.ts'
import { pinia } from '#om/shell/stores/pinia.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import type { ZoomableComponent } from '../components/zoomable-component.ts'
import { useFloatingBarStore } from '../stores/floating-bar.ts'
import { HandToolStatus, useHandToolStore } from '../stores/hand-tool.ts'
import { createTypeStores } from '../stores/type-stores.ts'
import { paperZoomConfig } from '../stores/zoom-steps.ts'
import { handToolProps, usePaperFloat, zoomProps } from './bar-props.ts'
import { PageFloatingBar } from './page-floating-bar.tsx'

describe('the floating bar', () => {
  const stores = createTypeStores<ZoomableComponent>('bar-test', paperZoomConfig)
  const zoom = stores.useZoomableStore()
  const place = document.createElement('div')
  // Fills the window from its corner, so that client coordinates and those of the 900 by 700 view
  // start at the same point.
  place.style.cssText = 'position: fixed; inset: 0'
  let app: App

  beforeEach(() => {
    document.body.append(place)
    useViewStore().updateSize({ width: 900, height: 700 })
    const props = () => ({ ...usePaperFloat(stores), ...zoomProps(zoom), ...handToolProps() })
    // Calls `props` while rendering, so that a change in the stores it reads renders the bar
    // again.
    app = createApp(() => <PageFloatingBar {...props()} />)

    app.use(pinia)
    app.use(PopupManagerPlugin)
    app.use(BreakpointManagerPlugin)
    app.use(IconManagerPlugin, { iconType: 'svg', icons: [...viewerIcons] })
    app.mount(place)
  })
  afterEach(() => {
    app.unmount()
    place.remove()
    // The first test leaves the hand tool on, and its store outlives the app.
    useHandToolStore().setHandToolStatus(HandToolStatus.CURSOR)
  })

  const bar = () => place.querySelector<HTMLElement>('.fbar')!
  // In order: select, hand, zoom out, display, zoom in. Index 2 is zoom out only where
  // `isMobileDevice` is false, because the first two are left out otherwise.
  const buttons = () => [...bar().querySelectorAll('button')]

  it('passes clicks on through all its layers', async () => {
    const [, hand, zoomOut] = buttons()
    await userEvent.click(zoomOut!)
    expect(zoom.ratio).toBe(0.75)
    await userEvent.click(hand!)
    expect(useHandToolStore().draggable).toBe(true)
    await expect.element(hand!).toHaveClass('fbar-btn-active')
    expect(bar().textContent).toContain('0 / 0')
  })

  it('leaves the focus where it is when it is pressed', async () => {
    const field = place.appendChild(document.createElement('input'))
    field.focus()
    await userEvent.click(buttons()[2]!)
    expect(document.activeElement).toBe(field)
    field.remove()
  })

  it('rests above the bottom and, dragged out of the view, stops at its edge', async () => {
    await expect.poll(() => bar().getBoundingClientRect().bottom).toBe(700 - 14)
    const drag = (type: string, x: number, y: number) =>
      bar().dispatchEvent(new MouseEvent(type, { clientX: x, clientY: y, bubbles: true }))
    drag('mousedown', 450, 660)
    drag('mousemove', 5000, 300)
    drag('mouseup', 5000, 300)
    await expect.poll(() => bar().getBoundingClientRect().right).toBeCloseTo(900, 0)
    // The mouse went up by 660 - 300 = 360 px, which takes the 40 px high bar from its resting top
    // at 646 to 286.
    expect(bar().getBoundingClientRect().top).toBe(700 - 14 - 40 - 360)
  })

  it('follows a finger from one of its buttons on, unless that only trembles', async () => {
    const position = useFloatingBarStore()
    position.setCenterPosition(450, 400)
    await expect.poll(() => bar().getBoundingClientRect().right).toBeLessThan(700)
    const touch = (type: string, clientX: number, clientY: number, isPrimary = true) => {
      const finger = { pointerType: 'touch', pointerId: isPrimary ? 2 : 3, isPrimary }
      buttons()[2]!.dispatchEvent(
        new PointerEvent(type, { ...finger, clientX, clientY, bubbles: true }),
      )
    }
    touch('pointerdown', 500, 400)
    touch('pointermove', 505, 405)
    expect(position.centerX).toBe(450)
    // Counts from the press at 500, 400: 100 px to the left and 50 px up bring the centre from
    // 450, 400 to 350, 350. The move after `pointerup` changes nothing.
    touch('pointermove', 400, 350)
    touch('pointerup', 400, 350)
    touch('pointermove', 500, 400)
    expect(position.centerX).toBeCloseTo(350, 0)
    expect(position.centerY).toBeCloseTo(350, 0)
    // Two fingers zoom.
    touch('pointerdown', 350, 350)
    touch('pointerdown', 400, 350, false)
    touch('pointermove', 300, 350)
    expect(position.centerX).toBeCloseTo(350, 0)
  })
})
