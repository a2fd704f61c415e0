import Bowser from 'bowser'

/** The very browser, which may be one of a family. It takes long lists to tell: few need more than `browser.ts`. */
export const browserInfo = {
  /** lower case, such as "chrome" or "microsoft edge" */
  name: Bowser.getParser(navigator.userAgent).getBrowserName(true),
}
