/*
 * Mounts the window for an administrator with a `fetchVersion` that rejects, and checks that the
 * status shows at first and goes once the failure has been handled.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { mount } from '#kit/core/testing/mount.ts'
import { AboutWindowV2 } from './about-window-v2.tsx'

afterEach(() => vi.unstubAllGlobals())

it('no longer looks for a newer version once that has failed', async () => {
  vi.stubGlobal('_S', (key: string) => key === 'is_admin')
  // Replaces the real output, so that the expected failure is recorded without cluttering the log.
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const fetchVersion = () => Promise.reject(new Error('offline'))
  mount(() => <AboutWindowV2 type="component" version="1.0" fetchVersion={fetchVersion} />)
  expect(document.querySelector('.version-status')).not.toBeNull()
  await expect.poll(() => document.querySelector('.version-status')).toBeNull()
  expect(logged).toHaveBeenCalled()
  logged.mockRestore()
})
