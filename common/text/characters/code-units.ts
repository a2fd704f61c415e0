/** Tests on one UTF-16 code unit each. */

/** Space, tab and line feed; not the carriage return, not the no-break space. */
export function isAsciiSpace(unit: number): boolean {
  return unit === 0x20 || unit === 0x09 || unit === 0x0a
}

export function isIdeographicSpace(unit: number): boolean {
  return unit === 0x3000
}

export function isAnySpace(unit: number): boolean {
  return isAsciiSpace(unit) || isIdeographicSpace(unit)
}

export function isAsciiDigit(unit: number): boolean {
  return unit >= 0x30 && unit <= 0x39
}

/** True beyond ASCII, but for the no-break space, which never asks for a break. */
export function needsUnicodeBreaker(unit: number): boolean {
  return unit > 127 && unit !== 0xa0
}
