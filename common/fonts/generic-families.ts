const genericFamilies: ReadonlySet<string> = new Set([
  'serif',
  'sans-serif',
  'monospace',
  'cursive',
  'fantasy',
  'system-ui',
])

/** Whether it stands for whatever font of a kind the device has: in quotes it would name one that nobody has. */
export const isGenericFamily = (name: string): boolean => genericFamilies.has(name)
