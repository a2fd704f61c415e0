/*
 * Mounts small trees of the grid parts into a host on the page and checks what the browser makes
 * of them: measured cell widths, class names and computed gaps. The host is 480 px wide, and the
 * expected widths follow from that number. A test calls `show`, which leaves its app in a shared
 * variable for the clean-up after the test to unmount.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { type App, createApp, type VNodeChild } from 'vue'
import { resizePage } from '#kit/core/testing/resize-page.ts'
import { BreakpointManagerPlugin } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { Col } from './col.tsx'
import { Grid } from './grid.tsx'
import { Row } from './row.tsx'

let host: HTMLElement
let app: App

beforeEach(() => {
  host = document.body.appendChild(document.createElement('div'))
  host.style.width = '480px'
})

afterEach(() => {
  app.unmount()
  host.remove()
})

function show(render: () => VNodeChild) {
  // The plugin has to be there for values per breakpoint: without its manager `valueAtWidth` gives
  // undefined for them.
  app = createApp({ render })
  app.use(BreakpointManagerPlugin).mount(host)
}

const widths = () => [...host.querySelectorAll<HTMLElement>('.v-col')].map(el => el.offsetWidth)

it('gives columns their share of 24, or exactly the length they ask for', () => {
  show(() => <Grid>{{ default: () => [<Col flex={6} />, <Col flex="12" />] }}</Grid>)
  expect(widths()).toEqual([120, 240])
  // `show` overwrites `app`, and the clean-up unmounts only the last one, so the first app has to
  // go here, which also frees the host.
  app.unmount()
  show(() => <Row gap={8}>{{ default: () => [<Col flex={6} />, <Col flex="120px" />] }}</Row>)
  // Half of the gap hangs over each end of the row, which is thus 488 px wide.
  expect(widths()).toEqual([122, 120])
})

it('takes a grid further up for nearer than a row', () => {
  const row = () => <Row>{{ default: () => <Col flex={12} /> }}</Row>
  show(() => <Grid>{{ default: row }}</Grid>)
  expect(host.querySelector('.v-col')!.className).toBe('in-grid-layout v-col v-col-12')
})

it('splits a pair of gaps into the horizontal and the vertical one', () => {
  show(() => <Grid gap={['8px', '4px']} />)
  const { columnGap, rowGap } = getComputedStyle(host.firstElementChild!)
  expect([columnGap, rowGap]).toEqual(['8px', '4px'])
})

it('follows the width of the viewport', async () => {
  await resizePage(500, 600)
  show(() => <Row>{{ default: () => <Col flex={{ xxs: 24, xxxl: 12 }} /> }}</Row>)
  expect(widths()).toEqual([480])
  // The host keeps its 480 px, so only another breakpoint's span can halve the cell: 24 of 24
  // columns gave 480, 12 give 240.
  await resizePage(800, 600)
  await vi.waitFor(() => expect(widths()).toEqual([240]))
})
