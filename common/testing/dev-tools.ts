import { cdp } from 'vitest/browser'

/** For tests: what the browser does for its developer tools alone, by the names of their protocol. */
export function askDevTools(method: string, params: object = {}): Promise<unknown> {
  return (cdp() as { send(method: string, params: object): Promise<unknown> }).send(method, params)
}
