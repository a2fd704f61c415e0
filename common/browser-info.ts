import Bowser from 'bowser'

const browser = Bowser.getParser(navigator.userAgent)

/** The browser that the page runs in. */
export const browserInfo = {
  /** lower case, such as "chrome" or "opera" */
  name: browser.getBrowserName(true),
}

/** Phones and tablets. */
export const isMobileDevice =
  ['mobile', 'tablet'].includes(browser.getPlatformType(true)) || isTabletPosingAsDesktop()

/** iPads name themselves Macs by default, and no Mac has a touch screen. */
function isTabletPosingAsDesktop(): boolean {
  return browser.getOSName(true) === 'macos' && navigator.maxTouchPoints > 1
}
