/*
 * Checks the host helpers with and without the globals that a host would set, which each test
 * stubs for itself.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { getHostSetting, getHostText } from './host-desktop.ts'
import { comparePackageVersion } from './package-version.ts'
import { requestWebAPI } from './web-api.ts'

afterEach(() => vi.unstubAllGlobals())

it('compares package versions by their first unequal part', () => {
  // As text "10" would sort before "9"; as numbers 10 is greater, and the parts after the dash no
  // longer matter.
  expect(comparePackageVersion('>', '1.10-3', '1.9-20')).toBe(true)
  expect(comparePackageVersion('<=', '1.10-3', '1.9-20')).toBe(false)
  expect(comparePackageVersion('=', '7.2', '7.2.0-0')).toBe(true)
  expect(comparePackageVersion('<', '7.2', '7.2.0-1')).toBe(true)
})

it('does without a host, and does not take a page element for one', () => {
  // Browsers expose an element with an id as a global of that name; the stub imitates this.
  vi.stubGlobal('_T', document.createElement('h1'))
  expect(getHostText('_T', 'common', 'close')).toBeUndefined()
  expect(getHostSetting('user')).toBeUndefined()
})

it('fails a web request with the host code, and without a host', async () => {
  const request = { api: 'ORLI.Core.Package.Info', method: 'get', version: 1 }
  // Must come before the stub, while `ORLI` is still absent.
  await expect(requestWebAPI(request)).rejects.toMatchObject({ name: 'WebApiError' })
  vi.stubGlobal('ORLI', { API: { RequestPromise: () => Promise.reject({ code: 403 }) } })
  await expect(requestWebAPI(request)).rejects.toMatchObject({ code: 403 })
})
