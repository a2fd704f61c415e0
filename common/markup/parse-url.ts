/** Null for what is no address. Web views older than Chrome 120 can't tell without trying. */
export function parseUrl(address: string, base?: string): URL | null {
  try {
    return new URL(address, base)
  } catch {
    return null
  }
}
