/*
 * Mounts small trees of Layout nodes in the document and reads back their classes, inline
 * variables and computed paddings. Each test goes through `show`, which installs the managers
 * unless told not to, and `paddings` collects values in page order. The host element and the
 * mounted apps last for one test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { createApp, nextTick, ref, type VNodeChild } from 'vue'
import { resizePage } from '#kit/core/testing/resize-page.ts'
import { BreakpointManagerPlugin } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { Layout } from './layout.tsx'
import { LayoutManagerPlugin } from './layout-manager.ts'

let host: HTMLElement
const unmounts: (() => void)[] = []

beforeEach(() => {
  host = document.body.appendChild(document.createElement('div'))
})

afterEach(() => {
  // splice(0) empties the list as it hands it over, so no app is unmounted a second time after the
  // next test.
  for (const unmount of unmounts.splice(0)) unmount()
  host.remove()
})

async function show(render: () => VNodeChild, { managers = true } = {}) {
  const app = createApp({ render })
  if (managers) app.use(BreakpointManagerPlugin).use(LayoutManagerPlugin)
  app.mount(host)
  unmounts.push(() => app.unmount())
  // Nodes register with their parent only in `mounted`, after their first render, so sibling
  // indexes and the `:has(...)` part settle one update later.
  await nextTick()
}

/** Paddings of the nodes of a type, in the order of the page. */
function paddings(type: string): string[] {
  return [...host.querySelectorAll<HTMLElement>(`.layout-${type}`)].map(el =>
    el.style.getPropertyValue('--ovc-layout-padding'),
  )
}

describe('a layout node', () => {
  it('takes its padding from where it stands and from what it holds', async () => {
    const panel = ref(true)
    await show(() => (
      <Layout type="window.app">
        {{
          default: () => (
            <Layout type="tabs.content">
              {{
                default: () => (
                  <Layout type="tab-body">
                    {{ default: () => panel.value && <Layout type="panel.content" /> }}
                  </Layout>
                ),
              }}
            </Layout>
          ),
        }}
      </Layout>
    ))
    expect(paddings('tab-body')).toEqual(['4px 0 0 0'])
    panel.value = false
    await nextTick()
    // Removing the panel makes it unregister from the tab-body, whose changed children give a new
    // path; the extra tick leaves room for the render that follows.
    await nextTick()
    expect(paddings('tab-body')).toEqual(['4px 20px 6px 20px'])
    const body = host.querySelector('.layout-tab-body')!
    expect(getComputedStyle(body).padding).toBe('4px 20px 6px')
  })

  it('knows its place among its siblings, whose order may differ from the page', async () => {
    await show(() => (
      <Layout tag="form" type="form">
        {{
          default: () => [
            <Layout type="fieldset" order={2} />,
            <Layout type="fieldset" order={1} />,
          ],
        }}
      </Layout>
    ))
    // Sorted by `order`, the second fieldset on the page has index 0 and gets no top padding; the
    // first has index 1 and gets 8px.
    expect(paddings('fieldset')).toEqual(['8px 0 0 0', '0 0 0 0'])
    expect(host.querySelector('form')).not.toBeNull()
  })

  it('follows the width of the viewport', async () => {
    await resizePage(800, 600)
    await show(() => (
      <Layout type="wizard.basic">
        {{
          default: () => (
            <Layout
              type="wizard-step-container"
              customLayoutStyles={{ 'layout-padding': 'padding' }}
            />
          ),
        }}
      </Layout>
    ))
    expect(paddings('wizard-step-container')).toEqual(['24px 40px 0 40px'])
    await resizePage(500, 600)
    // `customLayoutStyles` also writes the value to the real `padding`, so the inline style can be
    // read directly; it shortens equal left and right sides.
    const step = host.querySelector<HTMLElement>('.layout-wizard-step-container')!
    await vi.waitFor(() => expect(step.style.padding).toBe('16px 20px 0px'))
  })

  it('leaves its variables to the elements inside where its type says so', async () => {
    await show(() => <Layout type="module-list.panel" />)
    const { classList } = host.firstElementChild!
    expect([...classList]).toEqual(['v-layout', 'pass-through', 'layout-module-list-panel'])
    expect(getComputedStyle(host.firstElementChild!).padding).toBe('0px')
  })

  it('renders plainly without a layout manager', async () => {
    // With no manager the node falls back to empty layout data, so neither the pass-through class
    // nor a style is set.
    await show(() => <Layout type="module-list.panel">{{ default: () => 'text' }}</Layout>, {
      managers: false,
    })
    expect(host.innerHTML).toBe('<div class="v-layout layout-module-list-panel">text</div>')
  })
})
