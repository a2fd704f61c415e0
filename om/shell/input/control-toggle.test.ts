/*
 * Checks that a tap on plain text toggles the controls, while a tap inside a button leaves them
 * alone.
 */
import { expect, it, vi } from 'vitest'
import { useControlStore } from '../stores/control.ts'
import { bindControlToggle } from './control-toggle.ts'

// Vitest moves this above the imports. Without it the binding could return before it adds a
// listener.
vi.mock('#common/browser.ts', () => ({ isMobileDevice: true }))

it('shows or hides the controls on a tap that does nothing else', () => {
  const area = document.createElement('div')
  area.innerHTML = '<p>Text</p><button><i>Open</i></button>'
  bindControlToggle(area)
  const control = useControlStore()
  area.querySelector('i')!.click()
  expect(control.showControl).toBe(true)
  area.querySelector('p')!.click()
  expect(control.showControl).toBe(false)
})
