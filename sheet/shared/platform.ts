export { isMobileDevice as isMobile, isSafari } from '#common/browser.ts'

export type PlatformName = 'ios' | 'ipad' | 'android' | 'windows' | 'linux' | 'mac'

/** What a browser tells of its device. */
export type DeviceSigns = Pick<Navigator, 'userAgent' | 'platform' | 'maxTouchPoints'>

export function findPlatform(device: DeviceSigns): PlatformName | null {
  const { userAgent, platform, maxTouchPoints } = device
  if (/iphone|ipad|ipod/i.test(platform)) return 'ios'
  // iPads name themselves Macs, and no Mac has a touch screen.
  if (platform.includes('MacIntel') && maxTouchPoints > 1) return 'ipad'
  if (/android/i.test(userAgent)) return 'android'
  if (/windows|win32/i.test(userAgent)) return 'windows'
  if (/linux/i.test(userAgent)) return 'linux'
  if (/Mac_PowerPC|Macintosh/.test(userAgent)) return 'mac'
  return null
}

const device: DeviceSigns =
  typeof navigator === 'undefined' ? { userAgent: '', platform: '', maxTouchPoints: 0 } : navigator
const platformName = findPlatform(device)

export const isAndroid = platformName === 'android'
/** Not on iPads, unlike the one in `common/browser.ts`. */
export const isMac = platformName === 'mac'
