import { __DEV__, __TEST__, isServer } from './build.ts'

/*
 * What the kit writes to the page's console. Every message takes the component that speaks; it is
 * not printed, a live component would flood the console.
 */

const prefix = '[OrliVueComponents] '

export function consoleLog(message: string, _component?: unknown, ...values: unknown[]): void {
  console.log(prefix + message, ...values)
}

export function consoleWarn(message: string, _component?: unknown, ...values: unknown[]): void {
  console.warn(prefix + message, ...values)
}

export function consoleError(message: string, _component?: unknown, ...values: unknown[]): void {
  console.error(prefix + message, ...values)
}

/** In development builds, and where the page's address asks for it. */
export function isDebug(): boolean {
  return __DEV__ || (!isServer && window.location.search.includes('jsDebug=script'))
}

/** A message for the developer who uses the kit: an error, in debug mode only. */
export function remind(message: string, component?: unknown, ...values: unknown[]): void {
  if (isDebug()) consoleError(message, component, ...values)
}

export function remindWarn(message: string, component?: unknown, ...values: unknown[]): void {
  if (isDebug()) consoleWarn(message, component, ...values)
}

export function deprecateMessage(message: string, component?: unknown): void {
  const text = `[DEPRECATED] ${message}`
  if (__TEST__) consoleLog(text, component)
  else if (isDebug()) consoleError(text, component)
  else consoleWarn(text, component)
}

export function deprecate(oldName: string, newName: string, component?: unknown): void {
  deprecateMessage(`'${oldName}' is deprecated, use '${newName}' instead.`, component)
}

export function log(...values: unknown[]): void {
  console.log(...values)
}

export function tableLog(data: unknown, columns?: string[]): void {
  console.table(data, columns)
}

/** Component traces are the framework's business; the kit adds none. */
export function generateComponentTrace(_component?: unknown): string {
  return ''
}
