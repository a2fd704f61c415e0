/*
 * Mounts the bar in a box of changing width and counts the buttons drawn: three, then fewer, then
 * three again. Polling is needed because the list adapts only after the width has changed.
 */
import { expect, it } from 'vitest'
import { ref } from 'vue'
import { AlignManagerPlugin } from '#kit/core/align/align-manager.ts'
import { mount } from '#kit/core/testing/mount.ts'
import { AppBar } from './app-bar.tsx'

it('shows as many buttons as there is room for', async () => {
  const width = ref('900px')
  const toolbarButtons = ['one', 'two', 'three'].map(id => ({ id }))
  const slots = { 'toolbar-buttons-item': () => <b style="display: block; width: 90px" /> }
  const bar = () => (
    <div style={{ width: width.value }}>
      <AppBar orliId="bar" hasRegionSelector={false} toolbarButtons={toolbarButtons}>
        {slots}
      </AppBar>
    </div>
  )
  const host = mount(bar, app => {
    app.use(AlignManagerPlugin)
  })
  const count = () => host.querySelectorAll('b').length
  await expect.poll(count).toBe(3)
  // Three buttons need 270px, and the launch button and avatar share the 300px.
  width.value = '300px'
  await expect.poll(count).toBeLessThan(3)
  width.value = '900px'
  await expect.poll(count).toBe(3)
})
