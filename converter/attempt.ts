/** What `read` gives, or undefined when that part of the file is broken: the text counts more than its ornaments. */
export function attempt<T>(what: string, read: () => T): T | undefined {
  try {
    return read()
  } catch (error) {
    return tellUnread(what, error)
  }
}

/** Like `attempt`, for the top of a file. Without it, the whole comes all the same. */
export async function attemptTop<T>(read: () => Promise<T>): Promise<T | undefined> {
  try {
    return await read()
  } catch (error) {
    return tellUnread('The top', error)
  }
}

/** Of one file: telling of one takes as long as reading some. */
const mostWarnings = 100
let warnings = 0

/** To be called before a file is read. */
export function startWarnings(): void {
  warnings = 0
}

export function tellUnread(what: string, error: unknown): undefined {
  if (++warnings <= mostWarnings) console.warn(`${what} can't be read.`, error)
}
