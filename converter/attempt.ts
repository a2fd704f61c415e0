/** What `read` gives, or undefined when that part of the file is broken: the text counts more than its ornaments. */
export function attempt<T>(what: string, read: () => T): T | undefined {
  try {
    return read()
  } catch (error) {
    console.warn(`${what} can't be read.`, error)
    return undefined
  }
}
