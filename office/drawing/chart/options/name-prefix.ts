/** Equal names stay apart for the chart library by three digits in front that are never shown. */
export function addNamePrefix(name: string, position: number): string {
  return String(position % 1000).padStart(3, '0') + name
}

export function removeNamePrefix(name: string): string {
  return name.slice(3)
}
