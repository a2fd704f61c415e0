/** A change of a chart's configuration, as histories store it. */
export interface CommandRecord {
  readonly name: string
  readonly args?: readonly unknown[]
}

/** Whether a text can name a command: any operation of a model that begins with "apply" or "_apply". */
export function isCommandName(name: unknown): name is string {
  return typeof name === 'string' && name !== 'apply' && /^_?apply/.test(name)
}

export function inverseName(name: string): string {
  return name.replace('apply', 'invert')
}
